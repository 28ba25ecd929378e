/*
 * Ties a profile to the clock, event dispatcher, command executer and player data that its
 * commands use. The constructor sets these up but leaves out the dependency container, which
 * SetupDiContainer adds later, and only once. The header processor is made when it is first read.
 */
namespace Kestrine.Rules.Execution;

/// <summary>One profile, and everything that runs commands on it.</summary>
public interface IMorvicContext
{
    /// <summary>
    /// Null until SetupDiContainer has been called.
    /// </summary>
    IMorvicDiContainer? DiContainer { get; }
    IHeaderProcessor? HeaderProcessor { get; }
    CommandsExecuter CmdsExecuter { get; }
    IMorvicEventDispatcher Events { get; }
    TesselItem BaseProfileTO { get; }
    IMorvicGameSetup GameSetup { get; }
    IMorvicTime Time { get; }
    TesselRoot TesselRoot { get; }
    IMorvicPlayerData MorvicPlayerData { get; }
    void SetupDiContainer(IMorvicDiContainer container);
}

public class MorvicContext : IMorvicContext
{
    IHeaderProcessor? headerProcessor;
    bool createdHeaderProcessor;

    /// <param name="config">Null for the game's own configuration.</param>
    public MorvicContext(
        IMorvicGameSetup setup, TesselItem baseProfile, IMorvicEventDispatcher? eventsDispatcher, MorvicConfig? config = null)
    {
        ArgumentNullException.ThrowIfNull(baseProfile);
        ArgumentNullException.ThrowIfNull(setup);
        Time = new MorvicTime(setup.GetClock());
        GameSetup = setup;
        BaseProfileTO = baseProfile;
        // Wraps the host's dispatcher, which may be null.
        Events = new(eventsDispatcher);
        CmdsExecuter = new(setup, config);
        // The player data is part of the profile, so a setup that returns null for it fails here
        // and not in a later command.
        MorvicPlayerData = new MorvicPlayerData(setup, setup.GetPlayerDataFromProfile(baseProfile) ?? throw new InvalidOperationException(
            $"You must provide PlayerMorvicDataTO in your {setup.GetType().Name}.GetPlayerDataFromProfile() implementation. "
            + "You need to create and store that object in your game specific player profile TO."));
    }

    public IMorvicGameSetup GameSetup { get; }
    public TesselItem BaseProfileTO { get; }
    public TesselRoot TesselRoot => BaseProfileTO.Root;
    /// <summary>Passes on the rules' events. The caller of a command can capture them here.</summary>
    public MorvicEventDispatcher Events { get; }
    /// <summary>
    /// The interface exposes the general dispatcher type, while users of the class get the concrete
    /// one.
    /// </summary>
    IMorvicEventDispatcher IMorvicContext.Events => Events;
    public CommandsExecuter CmdsExecuter { get; }
    public IMorvicPlayerData MorvicPlayerData { get; }
    public IMorvicTime Time { get; }
    public IMorvicDiContainer? DiContainer { get; private set; }

    /// <summary>Null if the game's commands have no headers.</summary>
    public IHeaderProcessor? HeaderProcessor
    {
        get
        {
            // The flag, not the field, tells whether creation was tried, since null is a valid
            // result that needn't be asked for again. It is set before the call, so a read during
            // creation returns null instead of recursing.
            if (createdHeaderProcessor) return headerProcessor;
            createdHeaderProcessor = true;
            return headerProcessor = GameSetup.CreateHeaderProcessor(
                ClassFactoryConstraintCreator.CreateClassFactory<IHeaderProcessor>(this));
        }
    }

    public void SetupDiContainer(IMorvicDiContainer container)
    {
        // The container can't be replaced, so whatever is resolved through this context comes from
        // the same one.
        if (DiContainer != null) throw new InvalidOperationException("Di container already set");
        DiContainer = container;
    }
}
