namespace Kestrine.Game.Commands;

/// <summary>Saves records of any type in files of the data folder. Errors are logged, so that callers needn't handle them.</summary>
public static class ProtoItemFilePersistence<T> where T : ProtoItem
{
    const string Channel = "File";
    const int SaveFailed = 10;

    public static string SavePath => Engine.Platform.DataFolder;

    public static string GetSavePath(string filename) => Path.Combine(SavePath, filename);

    public static bool DoesSaveExist(string filename) => File.Exists(GetSavePath(filename));

    public static void Delete(string filename) => SafeFile.Delete(GetSavePath(filename));

    /// <summary>Returns the saved record. Null if there is none, or it can't be read.</summary>
    public static T? Load(string filename)
    {
        var path = GetSavePath(filename);
        try { return SafeFile.Read(path, static bytes => ProtoItem.FromBytes<T>(bytes)); }
        catch (Exception e)
        {
            Logger.WarnCh(Channel, "Exception thrown when loading proto item from file", typeof(T).FullName, path, e);
            return null;
        }
    }

    public static void Save(string filename, T protoItem)
    {
        var path = GetSavePath(filename);
        try
        {
            EnsureFolderExists(path);
            SafeFile.Write(path, protoItem.ToBytes());
        }
        catch (Exception e)
        {
            Logger.ErrorCh(Channel, SaveFailed, "Exception thrown when saving proto item tp file", typeof(T).FullName, path, e);
        }
    }

    public static void EnsureFolderExists(string filepath) => Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(filepath))!);
}
