namespace Kestrine.Game.Commands;

/// <summary>Where the profile lives.</summary>
public enum StorageMode
{
    /// <summary>On this device, which plays the server, too.</summary>
    Local = 0,
    Server = 1,
    LocalAndServer = 2,
}

public sealed class MorvicClientSettings(
    IMorvicGameSetup gameSetup, TesselRoot tesselRoot, StorageMode mode, ICustomProfileSaveLoadable saves)
{
    /// <summary>With the plain storage, in a file called "save".</summary>
    public MorvicClientSettings(IMorvicGameSetup gameSetup, TesselRoot tesselRoot, StorageMode mode)
        : this(gameSetup, tesselRoot, mode, new MorvicLocalStorage(tesselRoot)) { }

    public IMorvicGameSetup GameSetup { get; } = gameSetup ?? throw new ArgumentNullException(nameof(gameSetup));
    /// <summary>The root of a new profile, through which its references find their rows.</summary>
    public TesselRoot TesselRoot { get; } = tesselRoot ?? throw new ArgumentNullException(nameof(tesselRoot));
    public StorageMode Mode { get; } = mode;
    public ICustomProfileSaveLoadable CustomLocalSave { get; } = saves ?? throw new ArgumentNullException(nameof(saves));
    /// <summary>Receives all events that the rules raise.</summary>
    public IMorvicEventDispatcher? EventDispatcher { get; init; }
    /// <summary>Set only where the rules themselves are to be checked.</summary>
    public MorvicShadowingSettings? Shadowing { get; init; }
    /// <summary>Binds what only a server has, or what stands in for it.</summary>
    public IMorvicDiBindingsRegistra? ExternalDiBindingsRegistra { get; init; }
}
