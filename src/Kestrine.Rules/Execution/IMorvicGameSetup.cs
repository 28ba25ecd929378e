namespace Kestrine.Rules.Execution;

/// <summary>Provides everything that the runtime needs to know about a game.</summary>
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
    /// <summary>Returns the session's data about the player, which is part of the game's profile.</summary>
    PlayerMorvicDataTO GetPlayerDataFromProfile(TesselItem profileTO);
}
