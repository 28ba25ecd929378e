namespace Kestrine.Rules.Execution;

/// <summary>All that the runtime needs to know of a game.</summary>
public interface IMorvicGameSetup
{
    int CurrentVersion { get; }
    int MinimumRequiredVersion { get; }
    MorvicConfig Config { get; }
    IStartSessionCommand? CreateNewSessionCommand(IClassFactoryConstraint<IStartSessionCommand> classFactory);
    CommandsRegistry GetCommandsRegistry();
    IMorvicDiBindingsRegistra? GetDiBindingsRegistrar();
    IHeaderProcessor? CreateHeaderProcessor(IClassFactoryConstraint<IHeaderProcessor> classFactory);
    IMorvicClock GetClock();
    /// <summary>The session's record, which is part of the game's own profile.</summary>
    PlayerMorvicDataTO GetPlayerDataFromProfile(TesselItem profileTO);
}
