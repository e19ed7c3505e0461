#pragma once
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "resources/FileList.h"

struct sqlite3;
struct sqlite3_stmt;

namespace Orvane {

// Which files lie on the device, each with the MD5 it had when it came. All of it is in memory; a database keeps it
// for the next start. Any thread; a write to the disk doesn't block readers.
class FileRecords {
public:
    explicit FileRecords(std::string path);
    ~FileRecords();

    bool Has(std::string_view name, std::string_view md5) const;
    void Remember(std::string_view name, std::string_view md5);    // in memory alone, unless something is known of it
    void Set(std::string_view name, std::string_view md5);         // the row waits for Flush; without an MD5: withdrawn
    void Flush();    // what can't be written is forgotten, so that it counts as missing
    // Called before files get other bytes, with their coming digests: removes what the database says of them, in one
    // write, so that it names no wrong file after a kill. "", or why it can't be written: the files must stay.
    std::string Withdraw(const FileList& files);
    void Close(bool isFinal);    // flushes; unless it is final, the next Flush opens it again

private:
    void Open();
    void Load();
    bool IsSound();    // checks the database with its index
    void Save(FileList rows);
    void Write(const FileList& rows);
    void Forget(const FileList& rows);    // they couldn't be written
    void Run(const char* sql);
    void Check(int result);    // throws the database's message
    void Free();
    void Remove();    // a damaged database would lose new records, too

    const std::string mPath;
    mutable std::mutex mLock;    // of the two lists
    FileList mRecords, mWaiting;
    std::mutex mWriting;    // of the database; taken first
    sqlite3* mDatabase = nullptr;
    sqlite3_stmt* mInsert = nullptr;
    bool mIsFinished = false;
};

}
