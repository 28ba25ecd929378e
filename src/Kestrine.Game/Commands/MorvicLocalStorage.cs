namespace Kestrine.Game.Commands;

/// <summary>
/// Saves records in files of the data folder, for tools and programs without players. The game itself uses <see cref="LocalSaves"/>, which
/// also tells the player when something goes wrong.
/// </summary>
public sealed class MorvicLocalStorage(TesselRoot tesselRoot, string fileName = "save") : ICustomProfileSaveLoadable
{
    byte[] lastSave = [];

    public bool LogToLogger { get; set; } = true;
    public string FileName { get; set; } = fileName;

    public static string GetSavePath(string? customSaveName) =>
        Path.Combine(Engine.Platform.DataFolder, string.IsNullOrEmpty(customSaveName) ? "save" : customSaveName);

    /// <summary>Whether there is a save. Also true if only the previous save is left, since that one would be loaded.</summary>
    public static bool DoesSaveExist(string? customSaveName) =>
        File.Exists(GetSavePath(customSaveName)) || File.Exists(SafeFile.Previous(GetSavePath(customSaveName)));

    public void Load(Action<TesselItem?> loadedCallback) => loadedCallback(Load<MyProfileTO>(tesselRoot, FileName));

    public void Save(TesselItem saveItem)
    {
        lastSave = saveItem.ToBytes();
        Write(lastSave, FileName);
    }

    public bool HasSaved(TesselItem item) => item.ToBytes().AsSpan().SequenceEqual(lastSave);

    /// <summary>Loads a save. Returns null if there is none that can be read.</summary>
    public T? Load<T>(TesselRoot root, string? customSaveName) where T : ProtoItem
    {
        var path = GetSavePath(customSaveName);
        return SafeFile.Read(path, bytes =>
        {
            if (LogToLogger) Logger.Log($"Loaded from{path}. {bytes.Length} bytes.");
            return ProtoItem.FromBytes<T>(bytes, root);
        });
    }

    public void Save(ProtoItem? item, string? customSaveName)
    {
        if (item != null) Write(item.ToBytes(), customSaveName);
    }

    void Write(byte[] bytes, string? saveName)
    {
        var path = GetSavePath(saveName);
        SafeFile.Write(path, bytes);
        if (LogToLogger) Logger.Log($"SAVED @{path}. {bytes.Length} bytes.");
    }

    public void Delete(string? customSaveName = null)
    {
        var path = GetSavePath(customSaveName ?? FileName);
        try
        {
            SafeFile.Delete(path);
            if (LogToLogger) Logger.Log("Deleted @" + path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Logger.Warn($"Error deleting {path} : {e}");
        }
    }
}
