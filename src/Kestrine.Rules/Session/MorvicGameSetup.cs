/*
 * Answers what the runtime asks of the game: versions, configuration, clock, commands and the
 * classes to create. The constructor fills the commands registry once, and GetCommandsRegistry
 * hands out that same instance, while GetDiBindingsRegistrar makes a new installer on each call.
 * That installer binds this object, through which MorvicHeaderProcessor reads
 * HeaderValidationsEnabled.
 */
namespace Kestrine.Rules.Session;

/// <summary>Connects this game's rules with the command runtime.</summary>
public sealed class MorvicGameSetup : IMorvicGameSetup
{
    readonly IMorvicClock morvicClock;
    readonly CommandsRegistry cmdsRegistry = new();

    public MorvicGameSetup(MorvicConfig config, IMorvicClock clock)
    {
        Config = config;
        morvicClock = clock;
        MorvicCommandsRegistrar.RegisterTo(cmdsRegistry);
    }

    public int CurrentVersion => MorvicLogicVersions.CURRENT_VERSION;
    public int MinimumRequiredVersion => MorvicLogicVersions.MIN_REQUIRED_VERSION;
    public MorvicConfig Config { get; set; }
    /// <summary>Whether command headers are validated. The configuration must enable it, too.</summary>
    public bool HeaderValidationsEnabled { get; set; } = true;

    public IStartSessionCommand CreateNewSessionCommand(IClassFactoryConstraint<IStartSessionCommand> classFactory) =>
        classFactory.CreateInstance<StartMorvicSessionCommand>();

    public IHeaderProcessor CreateHeaderProcessor(IClassFactoryConstraint<IHeaderProcessor> classFactory) =>
        classFactory.CreateInstance<MorvicHeaderProcessor>();

    public CommandsRegistry GetCommandsRegistry() => cmdsRegistry;
    public IMorvicDiBindingsRegistra GetDiBindingsRegistrar() => new MorvicDiBindingsInstaller();
    public IMorvicClock GetClock() => morvicClock;

    /// <summary>
    /// Stores a new record on the profile when it has none, so a later call returns the same
    /// object. The profile must be a MyProfileTO.
    /// </summary>
    public PlayerMorvicDataTO GetPlayerDataFromProfile(TesselItem profileTO)
    {
        var profile = (MyProfileTO)profileTO;
        return profile.morvicData ??= new(profile.Root);
    }
}
