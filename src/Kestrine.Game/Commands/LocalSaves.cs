namespace Kestrine.Game.Commands;

/// <summary>Loads and saves a whole profile.</summary>
public interface ICustomProfileSaveLoadable
{
    /// <summary>Calls back with nothing where no profile was saved.</summary>
    void Load(Action<TesselItem?> loadedCallback);
    void Save(TesselItem saveItem);
    /// <summary>Whether the last save holds just this.</summary>
    bool HasSaved(TesselItem item);
}

/// <summary>
/// The player's whole profile in one file. A save is there as a whole or not at all, the one before it is kept, and a file that can't be
/// read is set aside. Whatever goes wrong, the player is told once and can go on.
/// </summary>
public sealed class LocalSaves(ConfigHandle<GameConfig> gameConfig, Signal<RestartEvent> restart, Signal<ShowPopupWithButtonsEvent> popup)
    : ICustomProfileSaveLoadable
{
    byte[] lastSave = [];
    bool hasToldOfTrouble;

    /// <summary>For developers: while it is off, the file keeps what it holds.</summary>
    public bool SavesEnabled { get; set; } = true;

    static string LocalSavePath => GetSavePath(AppConfig.AppStartupType.Default, AppConfig.EndPointName);

    public static string GetSavePath(AppConfig.AppStartupType appStartupType, string environment) => appStartupType switch
    {
        AppConfig.AppStartupType.Default => "save",
        AppConfig.AppStartupType.Performance => "save_perf",
        AppConfig.AppStartupType.SongList => "save_songlist",
        AppConfig.AppStartupType.Beatmapping => "save_beatmapping",
        AppConfig.AppStartupType.Marketing => "save_marketing",
        _ => "save_unknown",
    } + "_" + environment;

    public void Load(Action<TesselItem?> loadedCallback)
    {
        var profile = Read(LocalSavePath, out var isDamaged);
        if (isDamaged) popup.Dispatch(ShowPopupWithButtonsEvent.Apology(profile != null ? "save-restored" : "save-lost"));
        loadedCallback(profile);
    }

    public void Save(TesselItem saveItem)
    {
        if (!SavesEnabled) return;
        lastSave = saveItem.ToBytes();
        Write(LocalSavePath, lastSave);
    }

    public bool HasSaved(TesselItem item) => item.ToBytes().AsSpan().SequenceEqual(lastSave);

    /// <summary>Keeps a copy under a name of its own.</summary>
    public void SaveTo(MyProfileTO profile, string saveName) => Write(saveName, profile.ToBytes());

    /// <summary>Goes on from a copy: the game starts again with it.</summary>
    public void LoadFrom(string saveName)
    {
        if (Read(saveName, out _) is { } profile) Write(LocalSavePath, profile.ToBytes());
        restart.Dispatch(default);
    }

    public void Delete()
    {
        hasToldOfTrouble = false;
        SafeFile.Delete(PathOf(LocalSavePath));
    }

    static string PathOf(string saveName) => Path.Combine(Engine.Platform.DataFolder, saveName);

    MyProfileTO? Read(string saveName, out bool isDamaged)
    {
        var failures = 0;
        var profile = SafeFile.Read(PathOf(saveName), bytes =>
        {
            failures++;
            var read = ProtoItem.FromBytes<MyProfileTO>(bytes, gameConfig.Root);
            // A torn file can still be read, as a shorter one.
            if (read.morvicData is not { saveCount: > 0 }) return null;
            failures--;
            return read;
        });
        isDamaged = failures > 0;
        return profile;
    }

    void Write(string saveName, byte[] bytes)
    {
        try
        {
            SafeFile.Write(PathOf(saveName), bytes);
            hasToldOfTrouble = false;
            Engine.Quitting -= SaveWhatIsUnsaved;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // The player goes on; each later command tries again, and so does the end of the game.
            Logger.Warn($"The game can't be saved: {e.Message}");
            if (hasToldOfTrouble) return;
            hasToldOfTrouble = true;
            Engine.Quitting += SaveWhatIsUnsaved;
            popup.Dispatch(ShowPopupWithButtonsEvent.Apology("save-failed"));
        }
    }

    void SaveWhatIsUnsaved()
    {
        if (hasToldOfTrouble && lastSave.Length > 0) Write(LocalSavePath, lastSave);
    }
}
