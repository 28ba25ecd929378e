/*
 * Checks which audio triggers KestrineAudioState posts as a play or the app moves from phase to
 * phase, with no sound engine involved. The constructor labels the config's triggers, then records
 * the label of each posted trigger in `posted` and each reported menu state in `entered`. The
 * tests fire events on the bus or call the state's methods, and compare these lists with the
 * expected order. xUnit creates a new instance for each case, so both lists start empty.
 */
using Kestrine.Game.Sound;
using Quillon.Base.Signals;
using Quillon.Framework.Events;
using Quillon.Serialisation;
using static Kestrine.Game.Events.GameControllerState;

namespace Kestrine.Game.Tests.Sound;

public class KestrineAudioStateTests
{
    readonly EventBus eventBus = new();
    readonly List<string> posted = [];
    readonly List<eMenuAudioSubFlowState> entered = [];
    readonly KestrineAudioState state;

    public KestrineAudioStateTests()
    {
        var game = new ConfigHandle<GameConfig>(new TesselRoot());
        // Each trigger gets the name of its property, by which the test recognises it.
        foreach (var property in typeof(AudioTemplate).GetProperties().Where(property => property.PropertyType == typeof(AudioTrigger)))
            property.SetValue(game.Data.Audio, new AudioTrigger { id = 1, idLabel = property.Name });
        // Both listeners are added before the state is created, so even a trigger posted by its
        // constructor would be recorded.
        eventBus.AddListener<PostAudioTrigger>(request => posted.Add(request.AudioTrigger!.idLabel));
        var changed = new Signal<KestrineAudioStateMenuSubFlowChangedEvent>();
        changed.Add(change => entered.Add(change.State));
        state = new KestrineAudioState(eventBus, changed, game, new ConfigHandle<AudioConfig>(new TesselRoot()));
    }

    /// <summary>
    /// The expected labels are joined by spaces in the order of posting: the old phase's exit comes
    /// before the new phase's entry. An empty string means that nothing is posted, as from
    /// WaitingForStart to Playing, which share one gameplay flow.
    /// </summary>
    [Theory]
    [InlineData(Initialising, TutorialPopups, "PreholdFlowEnter")]
    [InlineData(Retrying, TutorialPopups, "RetryLoadExit PreholdFlowEnter")]
    [InlineData(SongIntro, WaitingForStart, "PreholdFlowExit GameplayFlowEnter")]
    [InlineData(WaitingForStart, Playing, "")]
    [InlineData(SongIntro, Paused, "PreholdFlowExit GameplayPause")]
    [InlineData(Playing, Failed, "GameplayFlowExit FailContinueFlowEnter")]
    [InlineData(Failed, Playing, "FailContinueFlowExit GameplayFlowEnter")]
    [InlineData(Playing, SongCompleteWaitingForResults, "GameplayFlowExit ResultsFlowEnter")]
    [InlineData(SongCompleteWaitingForResults, Results, "")]
    [InlineData(Paused, Results, "GameplayFlowExit ResultsFlowEnter")]
    [InlineData(Failed, Results, "FailContinueFlowExit ResultsFlowEnter")]
    [InlineData(Results, Retrying, "ResultsFlowExit RetryLoadEnter")]
    [InlineData(Results, CompleteTimeToQuit, "ResultsFlowExit")]
    public void Each_change_of_a_plays_state_posts_its_audio_triggers(GameControllerState from, GameControllerState to, string triggers)
    {
        // The event takes the new state first and the previous one second, the reverse of this
        // method's parameters.
        eventBus.Fire(new GameControllerStateChangedEvent(to, from));
        Assert.Equal(triggers, string.Join(' ', posted));
    }

    [Fact]
    public void The_menu_starts_with_the_requested_audio_state_unless_another_is_forced()
    {
        state.LoadingTitleBegin();
        // Loading the title already covers this call, so it posts no LoadingFlowEnter. The same
        // call after LoadingEnd does, as the next step shows.
        state.AppLoadingBegin();
        state.LoadingEnd();
        Assert.Equal(["BootLogoFlowEnter", "BootLogoFlowExit"], posted);

        posted.Clear();
        state.AppLoadingBegin();
        eventBus.Fire(new MainMenuControllerStateChangedEvent(MainMenuState.Shop));
        // The forced state wins over the shop that was requested just before, and both wait until
        // the front end begins.
        state.SetForceMenuAudioSubFlowStateOnceLoaded(eMenuAudioSubFlowState.LiveOpsTotaliserScreen);
        state.AppFrontendBegin();
        Assert.Equal(["LoadingFlowEnter", "LoadingFlowExit", "MainMenuFlowEnter", "LiveOpsTotaliserEventEnter"], posted);

        // A record box interrupts the current menu state, which is entered again afterwards.
        eventBus.Fire(new StartedOpeningRecordBox());
        eventBus.Fire(new FinishedOpeningRecordBox());
        Assert.Equal(
            [eMenuAudioSubFlowState.LiveOpsTotaliserScreen, eMenuAudioSubFlowState.Gacha, eMenuAudioSubFlowState.LiveOpsTotaliserScreen],
            entered);

        posted.Clear();
        // The triggers that describe the play come first. Then the menu is left from the inner
        // flow to the outer one, and only then does loading begin.
        state.GameLoading(new GameSetup { IsProMode = true, AssociatedLiveOpsEvent = new LiveOpsSongShuffleEventTemplate() });
        Assert.Equal(["LoadingFrontendToRhythmGame", "LoadingDeluxeBeatmap", "GameplayModeDailyShuffle",
            "LiveOpsTotaliserEventExit", "MainMenuFlowExit", "LoadingFlowEnter"], posted);
    }
}
