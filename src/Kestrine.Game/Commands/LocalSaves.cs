using Kestrine.Game.UI.Loading;

namespace Kestrine.Game.Commands;

/// <summary>Loads and saves a whole profile.</summary>
public interface ICustomProfileSaveLoadable
{
    /// <summary>Loads the profile. The callback gets null if none was saved.</summary>
    void Load(Action<TesselItem?> loadedCallback);
    void Save(TesselItem saveItem);
    /// <summary>Whether the last save is equal to this item.</summary>
    bool HasSaved(TesselItem item);
    /// <summary>
    /// Loads the previous save, for when the newest one couldn't start a session. If the previous save is unusable, too, the player is
    /// told, and the callback isn't called. Returns false if there is no save at all.
    /// </summary>
    bool LoadPrevious(Action<TesselItem?> loadedCallback) => false;
}

/// <summary>
/// Saves the player's whole profile in one file. A save is written completely or not at all, the previous one is kept, and a damaged file
/// is set aside. If anything goes wrong, the player is told once and can continue, unless that would overwrite a good save.
/// </summary>
public sealed class LocalSaves(
    ConfigHandle<GameConfig> gameConfig, Signal<RestartEvent> restart, Signal<ShowPopupWithButtonsEvent> popup,
    [Inject(Optional = true)] LoadingScreenController? loadingScreen = null) : ICustomProfileSaveLoadable
{
    byte[] lastSave = [];
    /// <summary>The last save, if it couldn't be written. It is newer than the file, so the next session continues from it.</summary>
    byte[]? unsaved;
    /// <summary>Whether the newest save file couldn't start a session, so that the previous one was loaded instead.</summary>
    bool lastIsUseless;
    /// <summary>
    /// Save files that a later version of the game has written. They are copied before the next save replaces them, since this version
    /// loses some of their data.
    /// </summary>
    readonly List<(string Path, byte[] Bytes)> ofLaterVersions = [];

    /// <summary>Whether the message that a save was lost is still open. Nothing else may cover it.</summary>
    public bool IsTellingOfLoss { get; private set; }

    /// <summary>Whether commands update the save file. Developers can turn this off.</summary>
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
        lastIsUseless = false;
        // A restart closes the message about a lost save without its OnClose, which would reset IsTellingOfLoss.
        IsTellingOfLoss = false;

        if (unsaved != null)
        {
            loadedCallback(ProtoItem.FromBytes<MyProfileTO>(unsaved, gameConfig.Root));
            return;
        }

        MyProfileTO? profile;
        bool isDamaged;
        try { profile = Read(PathOf(LocalSavePath), out isDamaged); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // This isn't treated as a missing save, since a new game would overwrite the file.
            Logger.Warn($"The save can't be opened, and stays as it is: {e.Message}");
            TellThatAllStays("save-closed");
            return;
        }

        if (isDamaged && profile != null) popup.Dispatch(ShowPopupWithButtonsEvent.Apology("save-restored"));
        else if (isDamaged)
        {
            IsTellingOfLoss = true;
            popup.Dispatch(ShowPopupWithButtonsEvent.Apology("save-lost") with { OnClose = () => IsTellingOfLoss = false });
        }

        loadedCallback(profile);
    }

    public bool LoadPrevious(Action<TesselItem?> loadedCallback)
    {
        if (unsaved != null)
        {
            // The unsaved changes are dropped: the file contains the save before them.
            unsaved = null;
            popup.Dispatch(ShowPopupWithButtonsEvent.Apology("save-restored"));
            Load(loadedCallback);
            return true;
        }

        var previous = SafeFile.Previous(PathOf(LocalSavePath));
        if (!File.Exists(PathOf(LocalSavePath)) && !File.Exists(previous)) return false;

        if (!lastIsUseless && Read(previous, out _) is { } profile)
        {
            lastIsUseless = true;
            loadedCallback(profile);
        }
        else TellThatAllStays("save-useless");
        return true;
    }

    /// <summary>Tells the player that no session can begin, and that all saves stay as they are.</summary>
    void TellThatAllStays(string textId)
    {
        popup.Dispatch(new()
        {
            PrefabAsset = gameConfig.Data.UIConfig?.MiscUI?.ErrorPopup?.PrefabAsset, TitleLoc = TamberLang.GetTranslator("sorry"),
            DescriptionLoc = TamberLang.GetTranslator(textId).Bind("folder", Engine.Platform.DataFolder),
            ButtonALoc = TamberLang.GetTranslator("try-again"), ActionA = () => restart.Dispatch(default),
            ButtonBLoc = TamberLang.GetTranslator("quit-screen-ok"), ActionB = Engine.Quit,
            DisableBlurBackground = true, DisableBackButton = true,
        });
        loadingScreen?.Hide();
    }

    public void Save(TesselItem saveItem)
    {
        // Kept even if saves are off, to find out whether a refused command has changed the profile.
        lastSave = saveItem.ToBytes();
        if (SavesEnabled) WriteGame(lastSave);
    }

    /// <summary>Saves the profile as it was after the last command, even if <see cref="SavesEnabled"/> is false.</summary>
    public void SaveNow()
    {
        if (lastSave.Length > 0) WriteGame(lastSave);
    }

    public bool HasSaved(TesselItem item) => item.ToBytes().AsSpan().SequenceEqual(lastSave);

    /// <summary>Saves a copy of the profile under another name.</summary>
    public void SaveTo(MyProfileTO profile, string saveName) => TryWrite(saveName, profile.ToBytes(), isToldOfTrouble: false);

    /// <summary>
    /// Restarts the game with a copy that was saved under another name. Returns false, and changes nothing, if the copy can't be read.
    /// </summary>
    public bool LoadFrom(string saveName)
    {
        if (Read(PathOf(saveName), out _) is not { } profile) return false;
        WriteGame(profile.ToBytes());
        restart.Dispatch(default);
        return true;
    }

    public void Delete()
    {
        unsaved = null;
        SafeFile.Delete(PathOf(LocalSavePath));
    }

    static string PathOf(string saveName) => Path.Combine(Engine.Platform.DataFolder, saveName);

    MyProfileTO? Read(string path, out bool isDamaged)
    {
        var failures = 0;
        var profile = SafeFile.Read(path, bytes =>
        {
            failures++;
            if (SaveChecksum.Verify(bytes) is not { } profile) return null;
            var read = ProtoItem.FromBytes<MyProfileTO>(profile, gameConfig.Root);
            // A truncated file without a checksum can still be parsed, but lacks some fields.
            if (read.morvicData is not { saveCount: > 0 }) return null;
            failures--;
            if (!read.ToBytes().AsSpan().SequenceEqual(profile)) ofLaterVersions.Add((path, bytes));
            return read;
        });
        isDamaged = failures > 0;
        return profile;
    }

    /// <summary>
    /// Writes the save file. If that fails, the player can continue. The game then tries again after each command, in the next session, and
    /// when it is closed.
    /// </summary>
    void WriteGame(byte[] bytes)
    {
        Engine.Quitting -= SaveWhatIsUnsaved;
        unsaved = TryWrite(LocalSavePath, bytes, isToldOfTrouble: unsaved != null) ? null : bytes;
        if (unsaved != null) Engine.Quitting += SaveWhatIsUnsaved;
    }

    bool TryWrite(string saveName, byte[] bytes, bool isToldOfTrouble)
    {
        try
        {
            KeepLaterVersions();
            if (lastIsUseless && saveName == LocalSavePath) SetLastAside();
            SafeFile.Write(PathOf(saveName), SaveChecksum.PrependTo(bytes));
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Logger.Warn($"The game can't be saved: {e.Message}");
            if (!isToldOfTrouble) popup.Dispatch(ShowPopupWithButtonsEvent.Apology("save-failed"));
            return false;
        }
    }

    void KeepLaterVersions()
    {
        foreach (var (path, bytes) in ofLaterVersions) SafeFile.KeepCopy(path, "later", bytes);
        ofLaterVersions.Clear();
    }

    void SetLastAside()
    {
        if (File.Exists(PathOf(LocalSavePath))) SafeFile.SetAside(PathOf(LocalSavePath));
        lastIsUseless = false;
        popup.Dispatch(ShowPopupWithButtonsEvent.Apology("save-restored"));
    }

    void SaveWhatIsUnsaved()
    {
        if (SavesEnabled && unsaved != null) SaveNow();
    }
}

public static class AppProfileSaves
{
    extension(AppProfile)
    {
        /// <summary>Deletes the save of a start type. The next start of that type creates a new player.</summary>
        public static void WipeOfflineSave(AppConfig.AppStartupType type) =>
            SafeFile.Delete(Path.Combine(Engine.Platform.DataFolder, LocalSaves.GetSavePath(type, AppConfig.EndPointName)));
    }
}
