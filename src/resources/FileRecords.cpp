#include "resources/FileRecords.h"

#include <sqlite3.h>
#include <unistd.h>

#include <algorithm>
#include <stdexcept>

#include "base/File.h"
#include "core/LogHelper.h"

namespace Orvane {

namespace {
    constexpr const char* CREATE = "CREATE TABLE IF NOT EXISTS FileRecord (bname TEXT PRIMARY KEY, md5 TEXT)";

    struct DatabaseError : std::runtime_error {
        int code;    // extended
        DatabaseError(int code, const char* text) : std::runtime_error(text), code(code) {}

        // The file is damaged, or another one has taken its place since it was opened. Errors of the disk, of memory
        // and of other programs that use it say nothing of the file.
        bool isDamage() const {
            constexpr int TROUBLES[] = {SQLITE_OK,    SQLITE_PERM,     SQLITE_BUSY,  SQLITE_LOCKED,
                                        SQLITE_NOMEM, SQLITE_READONLY, SQLITE_IOERR, SQLITE_INTERRUPT,
                                        SQLITE_FULL,  SQLITE_CANTOPEN, SQLITE_AUTH};
            return code == SQLITE_READONLY_DBMOVED || std::ranges::find(TROUBLES, code & 0xff) == std::end(TROUBLES);
        }
    };
}

FileRecords::FileRecords(std::string path) : mPath(std::move(path)) {
    bool isDamaged = false;
    try {
        Open();
        Load();
        isDamaged = !IsSound();
        if (isDamaged) LogHelper::Error("The records of the downloaded files are damaged, and written anew: " + mPath);
    } catch (const DatabaseError& error) {
        LogHelper::Error("Can not read the records of the downloaded files " + mPath + ": " + error.what());
        isDamaged = error.isDamage();
        Free();
    }
    if (!isDamaged) return;
    Remove();
    mWaiting = mRecords;    // those that could be read; other files are verified by their digest when they are wanted
    Flush();
}

FileRecords::~FileRecords() { Free(); }

void FileRecords::Open() {
    if (mDatabase) return;
    if (mIsFinished) throw std::runtime_error("the database is closed");
    Check(sqlite3_open(mPath.c_str(), &mDatabase));
    sqlite3_extended_result_codes(mDatabase, 1);
    sqlite3_busy_timeout(mDatabase, 2000);
    Run(CREATE);
    const char* type = nullptr;
    sqlite3_table_column_metadata(mDatabase, nullptr, "FileRecord", "md5", &type, nullptr, nullptr, nullptr, nullptr);
    if (type && std::string_view(type) == "STRING")    // of an older client: it reads "12e4..." back as a number
        Run(("BEGIN; ALTER TABLE FileRecord RENAME TO Old; " + std::string(CREATE) +
             "; INSERT INTO FileRecord "
             "SELECT CAST(bname AS TEXT), CAST(md5 AS TEXT) FROM Old; DROP TABLE Old; COMMIT")
                .c_str());
    Check(sqlite3_prepare_v2(mDatabase, "INSERT OR REPLACE INTO FileRecord VALUES (?, ?)", -1, &mInsert, nullptr));
}

void FileRecords::Load() {
    sqlite3_stmt* rows = nullptr;
    Check(sqlite3_prepare_v2(mDatabase, "SELECT bname, md5 FROM FileRecord", -1, &rows, nullptr));
    int result;
    while ((result = sqlite3_step(rows)) == SQLITE_ROW) {
        if (sqlite3_column_type(rows, 0) != SQLITE_TEXT || sqlite3_column_type(rows, 1) != SQLITE_TEXT) {
            LogHelper::Error("database value error");
            continue;
        }
        auto text = [&](int column) { return reinterpret_cast<const char*>(sqlite3_column_text(rows, column)); };
        mRecords[text(0)] = text(1);
    }
    sqlite3_finalize(rows);
    if (result != SQLITE_DONE) Check(result);
}

bool FileRecords::IsSound() {
    // A damaged header can make it read only. Where the whole folder is, the records that it has are still of use.
    const bool canBeReplaced = access(FolderOf(mPath).c_str(), W_OK) == 0;
    if (canBeReplaced && sqlite3_db_readonly(mDatabase, "main") == 1) return false;
    sqlite3_stmt* check = nullptr;
    Check(sqlite3_prepare_v2(mDatabase, "PRAGMA integrity_check(1)", -1, &check, nullptr));
    const uint8_t* answer = sqlite3_step(check) == SQLITE_ROW ? sqlite3_column_text(check, 0) : nullptr;
    bool isSound = answer && std::string_view(reinterpret_cast<const char*>(answer)) == "ok";
    Check(sqlite3_finalize(check));
    return isSound;
}

bool FileRecords::Has(std::string_view name, std::string_view md5) const {
    std::lock_guard guard(mLock);
    auto known = mRecords.find(name);
    return known != mRecords.end() && IsSameMd5(known->second, md5);
}

void FileRecords::Remember(std::string_view name, std::string_view md5) {
    std::lock_guard guard(mLock);
    mRecords.try_emplace(std::string(name), std::string(md5));
}

void FileRecords::Set(std::string_view name, std::string_view md5) {
    std::lock_guard guard(mLock);
    mRecords.insert_or_assign(std::string(name), std::string(md5));
    mWaiting.insert_or_assign(std::string(name), std::string(md5));
}

void FileRecords::Flush() {
    std::lock_guard writing(mWriting);
    FileList rows;
    {
        std::lock_guard guard(mLock);
        rows.swap(mWaiting);
    }
    if (rows.empty()) return;
    try {
        Save(rows);
    } catch (const std::exception& error) {
        LogHelper::Info("update file err ========== " + std::string(error.what()));
        Free();    // the next write opens it again
        Forget(rows);
    }
}

// The database may still have older digests of them, which have to go before the files change.
void FileRecords::Forget(const FileList& rows) {
    std::lock_guard guard(mLock);
    for (auto& [name, md5] : rows)
        if (mWaiting.try_emplace(name).second) mRecords.insert_or_assign(name, std::string());
}

std::string FileRecords::Withdraw(const FileList& files) {
    std::lock_guard writing(mWriting);
    FileList rows;
    {
        std::lock_guard guard(mLock);
        for (auto& [name, md5] : files) {
            auto known = mRecords.find(name);
            if (known == mRecords.end() || IsSameMd5(known->second, md5)) continue;
            if (!mWaiting.erase(name) && known->second.empty()) continue;    // the database has none
            known->second.clear();
            rows.try_emplace(name);
        }
    }
    if (rows.empty()) return "";
    try {
        Save(rows);
        return "";
    } catch (const std::exception& error) {
        std::string reason = mPath + ": " + error.what();
        LogHelper::Error("Can not withdraw the records of files that change. " + reason);
        Free();
        Forget(rows);
        return reason;
    }
}

// A database that was damaged or lost while the client runs is made anew, with all that is known.
void FileRecords::Save(FileList rows) {
    try {
        Open();
        return Write(rows);
    } catch (const DatabaseError& error) {
        if (!error.isDamage()) throw;
        LogHelper::Error("The records of the downloaded files were damaged or replaced, and are written anew: " +
                         mPath + ": " + error.what());
    }
    Remove();
    {
        std::lock_guard guard(mLock);
        for (auto& [name, md5] : mRecords)
            if (!md5.empty()) rows.insert_or_assign(name, md5);
    }
    Open();
    Write(rows);
}

// All or none: one transaction costs one wait for the disk.
void FileRecords::Write(const FileList& rows) {
    Run("BEGIN");
    try {
        for (auto& [name, md5] : rows) {
            sqlite3_bind_text(mInsert, 1, name.data(), int(name.size()), SQLITE_STATIC);
            sqlite3_bind_text(mInsert, 2, md5.data(), int(md5.size()), SQLITE_STATIC);
            sqlite3_step(mInsert);
            Check(sqlite3_reset(mInsert));
        }
        Run("COMMIT");
    } catch (...) {
        sqlite3_exec(mDatabase, "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

void FileRecords::Close(bool isFinal) {
    Flush();
    std::lock_guard writing(mWriting);
    mIsFinished = mIsFinished || isFinal;
    Free();
}

void FileRecords::Run(const char* sql) { Check(sqlite3_exec(mDatabase, sql, nullptr, nullptr, nullptr)); }
void FileRecords::Check(int result) {
    if (result != SQLITE_OK) throw DatabaseError(result, sqlite3_errmsg(mDatabase));
}

void FileRecords::Free() {
    sqlite3_finalize(mInsert);
    sqlite3_close(mDatabase);
    mInsert = nullptr;
    mDatabase = nullptr;
}

void FileRecords::Remove() {
    Free();
    for (auto* ending : {"", "-journal"}) RemoveFile(mPath + ending);
}

}
