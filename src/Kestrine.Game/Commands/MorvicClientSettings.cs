namespace Kestrine.Game.Commands;

/// <summary>Where the profile is stored.</summary>
public enum StorageMode
{
    /// <summary>The profile is stored on this device, which also does the work of a server.</summary>
    Local = 0,
    Server = 1,
    LocalAndServer = 2,
}

public sealed class MorvicClientSettings(
    IMorvicGameSetup gameSetup, TesselRoot tesselRoot, StorageMode mode, ICustomProfileSaveLoadable saves)
{
    /// <summary>Creates settings with the default local storage, a file called "save".</summary>
    public MorvicClientSettings(IMorvicGameSetup gameSetup, TesselRoot tesselRoot, StorageMode mode)
        : this(gameSetup, tesselRoot, mode, new MorvicLocalStorage(tesselRoot)) { }

    public IMorvicGameSetup GameSetup { get; } = gameSetup ?? throw new ArgumentNullException(nameof(gameSetup));
    /// <summary>The root of a new profile. References to configuration rows are looked up in it.</summary>
    public TesselRoot TesselRoot { get; } = tesselRoot ?? throw new ArgumentNullException(nameof(tesselRoot));
    public StorageMode Mode { get; } = mode;
    public ICustomProfileSaveLoadable CustomLocalSave { get; } = saves ?? throw new ArgumentNullException(nameof(saves));
    /// <summary>Receives all events that the rules raise.</summary>
    public IMorvicEventDispatcher? EventDispatcher { get; init; }
    /// <summary>Settings for checking the rules while they run. Null if they aren't checked.</summary>
    public MorvicShadowingSettings? Shadowing { get; init; }
    /// <summary>Binds the services that only a server has, or their replacements.</summary>
    public IMorvicDiBindingsRegistra? ExternalDiBindingsRegistra { get; init; }
}
