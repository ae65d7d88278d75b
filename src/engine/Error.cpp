#include "engine/Error.h"

#include "engine/Log.h"

void LogException(const std::string& where) { LogException(where, std::current_exception()); }

void LogException(const std::string& where, const std::exception_ptr& error) {
    std::string text = where + ": " + MessageOf(error);
    Log::Error(text);
    Log::NoteException(std::move(text));
}

std::string MessageOf(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& known) {
        return known.what();
    } catch (...) {
        return "an unknown error";
    }
}
