/*
 * Turns calls and game events into triggers for the sound engine, fired on the event bus. It keeps
 * two nested states: appFlowState for the application, and menuAudioSubFlowState, which differs
 * from None only while the application is in Frontend. BeginAppFlow and EndAppFlow change the
 * first, ChangeMenuAudioSubFlowState the second. A menu state requested before the menu is loaded
 * waits until OnMenuLoaded enters it. For a play no state is kept: the triggers follow from the
 * previous and the new state in the event.
 */
namespace Kestrine.Game.Sound;

/// <summary>
/// Tells the sound engine which part of the game the player is in. Each change posts the exit trigger of the old state, and then the enter
/// trigger of the new one.
/// </summary>
public sealed class KestrineAudioState : IDiDestroyedHandler
{
    const string Channel = "Audio";

    readonly EventBus eventBus;
    readonly Signal<KestrineAudioStateMenuSubFlowChangedEvent> menuSubStateChanged;
    readonly ConfigHandle<GameConfig> gameConfigHandle;
    readonly ConfigHandle<AudioConfig> audioConfigHandle;

    eAppFlowState appFlowState;
    /// <summary>
    /// In this order: the current menu state, the last one requested while no menu was loaded, the
    /// one-time override for the next load, and the state that follows Gacha. None means that
    /// nothing is set.
    /// </summary>
    eMenuAudioSubFlowState menuAudioSubFlowState, menuAudioSubFlowStateOnceLoaded, forceMenuAudioSubFlowStateOnceLoaded,
        postGachaMenuAudioSubFlowState;
    /// <summary>
    /// The first LoadingEnd sets hasPlayedLoadingTitle for good. OnMenuLoaded sets menuLoaded, and
    /// ExitMenuFlow clears it.
    /// </summary>
    bool hasPlayedLoadingTitle, menuLoaded;

    public KestrineAudioState(EventBus eventBus, Signal<KestrineAudioStateMenuSubFlowChangedEvent> menuSubStateChanged,
        ConfigHandle<GameConfig> gameConfigHandle, ConfigHandle<AudioConfig> audioConfigHandle)
    {
        this.eventBus = eventBus;
        this.menuSubStateChanged = menuSubStateChanged;
        this.gameConfigHandle = gameConfigHandle;
        this.audioConfigHandle = audioConfigHandle;
        eventBus.AddListener<GameControllerStateChangedEvent>(OnGameControllerStateChanged);
        eventBus.AddListener<GameControllerAboutToQuitBeforeEnd>(OnAboutToQuitBeforeEnd);
        eventBus.AddListener<StartedOpeningRecordBox>(OnStartedOpeningRecordBox);
        eventBus.AddListener<CloseRecordBoxForNextPull>(OnCloseRecordBoxForNextPull);
        eventBus.AddListener<FinishedOpeningRecordBox>(OnFinishedOpeningRecordBox);
        eventBus.AddListener<MainMenuControllerStateChangedEvent>(OnMainMenuStateChanged);
    }

    AudioTemplate Audio => gameConfigHandle.Data.Audio;

    public eMenuAudioSubFlowState GetCurrentSubflowState() => menuAudioSubFlowState;
    public bool IsMenuLoaded => menuLoaded;

    public void OnDiDestroyed()
    {
        eventBus.RemoveListener<GameControllerStateChangedEvent>(OnGameControllerStateChanged);
        eventBus.RemoveListener<GameControllerAboutToQuitBeforeEnd>(OnAboutToQuitBeforeEnd);
        eventBus.RemoveListener<StartedOpeningRecordBox>(OnStartedOpeningRecordBox);
        eventBus.RemoveListener<CloseRecordBoxForNextPull>(OnCloseRecordBoxForNextPull);
        eventBus.RemoveListener<FinishedOpeningRecordBox>(OnFinishedOpeningRecordBox);
        eventBus.RemoveListener<MainMenuControllerStateChangedEvent>(OnMainMenuStateChanged);
    }

    public void FireTriggerEvent(AudioTrigger? trigger) => eventBus.Fire(new PostAudioTrigger(trigger));

    // States of the application

    public void CompanyLogoBegin() => BeginAppFlow(eAppFlowState.CompanyLogo);
    /// <summary>
    /// An End method ends whichever state is current, not the one in its name. It is optional
    /// before a Begin method: BeginAppFlow ends the old state too, and after an End it finds None
    /// and posts no second exit trigger.
    /// </summary>
    public void CompanyLogoEnd() => EndAppFlow();
    public void LoadingTitleBegin() => BeginAppFlow(eAppFlowState.LoadingTitle);
    public void AppFrontendBegin() => BeginAppFlow(eAppFlowState.Frontend);
    public void AppFrontendEnd() => EndAppFlow();
    public void AppInGameBegin() => BeginAppFlow(eAppFlowState.InGame);
    public void AppInGameEnd() => EndAppFlow();

    /// <summary>
    /// Called when a scene change begins. The first scene change after the game's start doesn't change the audio state: the title's music
    /// continues.
    /// </summary>
    public void AppLoadingBegin()
    {
        // The first condition keeps LoadingTitle current during the first scene change, so its
        // exit trigger is posted only by LoadingEnd. The second keeps a repeated call from posting
        // Loading's exit and enter triggers again.
        if (hasPlayedLoadingTitle && appFlowState != eAppFlowState.Loading) BeginAppFlow(eAppFlowState.Loading);
    }

    public void LoadingEnd()
    {
        hasPlayedLoadingTitle = true;
        EndAppFlow();
    }

    public void FrontendLoading()
    {
        FireTriggerEvent(Audio.LoadingRhythmGameToFrontend);
        AppLoadingBegin();
    }

    public void GameLoading(GameSetup gameSetup)
    {
        FireTriggerEvent(Audio.LoadingFrontendToRhythmGame);
        FireTriggerEvent(gameSetup.IsProMode ? Audio.LoadingDeluxeBeatmap : Audio.LoadingStandardBeatmap);
        // A setup without an event matches none of the types and gets the regular mode.
        FireTriggerEvent(gameSetup.AssociatedLiveOpsEvent switch
        {
            LiveOpsLeaderboardEventTemplate => Audio.GameplayModeLeaderboardEvent,
            LiveOpsSongShuffleEventTemplate => Audio.GameplayModeDailyShuffle,
            LiveOpsTotaliserEventTemplate => Audio.GameplayModeTotaliserEvent,
            _ => Audio.GameplayModeRegular,
        });
        AppLoadingBegin();
    }

    void BeginAppFlow(eAppFlowState next)
    {
        Logger.LogCh(Channel, $"BeginAppFlow - Going from:{appFlowState} to:{next}");
        // Beginning the state that is already current ends it first, so both of its triggers are
        // posted.
        if (appFlowState != eAppFlowState.None) EndAppFlow();
        appFlowState = next;
        if (next == eAppFlowState.Frontend) OnMenuLoaded();
        else FireTriggerEvent(AppFlowTriggers(next).Enter);
    }

    void EndAppFlow()
    {
        Logger.LogCh(Channel, $"EndAppFlow - Ending AppFlowState:{appFlowState}");
        if (appFlowState == eAppFlowState.Frontend) ExitMenuFlow();
        else if (appFlowState != eAppFlowState.None) FireTriggerEvent(AppFlowTriggers(appFlowState).Exit);
        appFlowState = eAppFlowState.None;
    }

    /// <summary>
    /// Returns a state's triggers. If the configuration has none for a logo, those that were shipped with the game are used.
    /// </summary>
    (AudioTrigger? Enter, AudioTrigger? Exit) AppFlowTriggers(eAppFlowState state)
    {
        // Each logo trigger falls back by itself, so the enter trigger may come from the live
        // configuration and the exit trigger from the baked one. The last case serves InGame; the
        // callers deal with None and Frontend themselves.
        Settings? live = audioConfigHandle.Data.Settings, baked = audioConfigHandle.BakedConfig.Settings;
        return state switch
        {
            eAppFlowState.CompanyLogo => (live?.CompanyLogoFlowEnterTrigger ?? baked?.CompanyLogoFlowEnterTrigger,
                live?.CompanyLogoFlowExitTrigger ?? baked?.CompanyLogoFlowExitTrigger),
            eAppFlowState.LoadingTitle => (live?.BootLogoFlowEnter ?? baked?.BootLogoFlowEnter ?? Audio.BootLogoFlowEnter,
                live?.BootLogoFlowExit ?? baked?.BootLogoFlowExit ?? Audio.BootLogoFlowExit),
            eAppFlowState.Loading => (Audio.LoadingFlowEnter, Audio.LoadingFlowExit),
            _ => (Audio.InGameFlowEnter, Audio.InGameFlowExit),
        };
    }

    // States of the menu

    public void GachaScreenEnter() => ChangeMenuAudioSubFlowState(eMenuAudioSubFlowState.Gacha);
    /// <summary>
    /// OnFinishedOpeningRecordBox goes to the same state, so whichever comes second finds it
    /// current and posts nothing.
    /// </summary>
    public void GachaScreenExit() => ChangeMenuAudioSubFlowState(postGachaMenuAudioSubFlowState);
    public void LiveOpsEventWheelEnter() => ChangeMenuAudioSubFlowState(eMenuAudioSubFlowState.LiveOpsEventWheel);
    public void LiveOpsLeaderboardEventResultsEnter() => ChangeMenuAudioSubFlowState(eMenuAudioSubFlowState.LiveOpsLeaderboardEventResults);

    /// <summary>Sets the audio state in which the menu will begin when it is next loaded, whatever is requested until then.</summary>
    public void SetForceMenuAudioSubFlowStateOnceLoaded(eMenuAudioSubFlowState state) => forceMenuAudioSubFlowStateOnceLoaded = state;

    public static eMenuAudioSubFlowState GetMenuAudioFlowState(MainMenuState state) => MenuAudioSubFlows.Of(state);

    public void ChangeMenuAudioSubFlowState(eMenuAudioSubFlowState next)
    {
        // Without this, a repeated request would restart the state's sounds through its exit and
        // enter triggers. While no menu is loaded the current state is None, so a request for None
        // ends here too.
        if (next == menuAudioSubFlowState) return;
        if (!menuLoaded)
        {
            // Only the last request is kept: after ShopTab and then EventsTab, the menu begins in
            // EventsTab.
            menuAudioSubFlowStateOnceLoaded = next;
            return;
        }
        // Must run before menuAudioSubFlowState changes, since it reads the state to leave from
        // that field.
        ExitCurrentMenuFlowState();
        // A box opened from the totaliser screen leads back there. This replaces the destination
        // that OnStartedOpeningRecordBox sets just before its call.
        if (next == eMenuAudioSubFlowState.Gacha && menuAudioSubFlowState == eMenuAudioSubFlowState.LiveOpsTotaliserScreen)
            postGachaMenuAudioSubFlowState = eMenuAudioSubFlowState.LiveOpsTotaliserScreen;

        Logger.LogCh(Channel, $"EnterNewMenuFlowState - Going to:{next}");
        if (HasTriggers(next)) FireTriggerEvent(MenuAudioSubFlows.TriggersOf(next, Audio).Enter);
        menuAudioSubFlowState = next;
        // Dispatched last, so that a listener that calls GetCurrentSubflowState gets the new
        // state.
        menuSubStateChanged.Dispatch(new(next));
    }

    void ExitCurrentMenuFlowState()
    {
        Logger.LogCh(Channel, $"ExitCurrentMenuFlowState - Leaving:{menuAudioSubFlowState}");
        if (HasTriggers(menuAudioSubFlowState)) FireTriggerEvent(MenuAudioSubFlows.TriggersOf(menuAudioSubFlowState, Audio).Exit);
    }

    /// <summary>
    /// GachaClaimed is silent but still a real state: it becomes current and is dispatched to
    /// listeners. TriggersOf has only nulls for these two, which would otherwise be fired as empty
    /// requests.
    /// </summary>
    static bool HasTriggers(eMenuAudioSubFlowState state) =>
        state is not (eMenuAudioSubFlowState.None or eMenuAudioSubFlowState.GachaClaimed);

    void OnMenuLoaded()
    {
        FireTriggerEvent(Audio.MainMenuFlowEnter);
        // Must be set before the change below, which would otherwise only store the request again.
        // With ShopTab waiting, the bus gets MainMenuFlowEnter and then ShopFlowEnter.
        menuLoaded = true;
        var forced = forceMenuAudioSubFlowStateOnceLoaded;
        // Cleared so that the override holds for one load only.
        forceMenuAudioSubFlowStateOnceLoaded = eMenuAudioSubFlowState.None;
        ChangeMenuAudioSubFlowState(forced != eMenuAudioSubFlowState.None ? forced : menuAudioSubFlowStateOnceLoaded);
    }

    void ExitMenuFlow()
    {
        // The menu state is left before the menu itself, the reverse of the order in OnMenuLoaded.
        // The resets below dispatch no signal, so listeners aren't told of the return to None.
        ExitCurrentMenuFlowState();
        menuAudioSubFlowStateOnceLoaded = eMenuAudioSubFlowState.None;
        menuAudioSubFlowState = eMenuAudioSubFlowState.None;
        menuLoaded = false;
        FireTriggerEvent(Audio.MainMenuFlowExit);
    }

    /// <summary>
    /// A main menu state without a counterpart gives None, which leaves the current menu state and
    /// enters no other.
    /// </summary>
    void OnMainMenuStateChanged(MainMenuControllerStateChangedEvent changed) =>
        ChangeMenuAudioSubFlowState(MenuAudioSubFlows.Of(changed.State));

    void OnStartedOpeningRecordBox(StartedOpeningRecordBox opening)
    {
        postGachaMenuAudioSubFlowState = opening.PostOpenRecordBoxDestination == PostOpenRecordBoxDestinationType.EventWheel
            ? eMenuAudioSubFlowState.LiveOpsEventWheel
            : eMenuAudioSubFlowState.GachaClaimed;
        ChangeMenuAudioSubFlowState(eMenuAudioSubFlowState.Gacha);
    }

    void OnCloseRecordBoxForNextPull(CloseRecordBoxForNextPull _) => FireTriggerEvent(Audio.GachaBoxOpeningBoxClosed);

    void OnFinishedOpeningRecordBox(FinishedOpeningRecordBox _) => ChangeMenuAudioSubFlowState(postGachaMenuAudioSubFlowState);

    // States of a play

    void OnAboutToQuitBeforeEnd(GameControllerAboutToQuitBeforeEnd quitting)
    {
        // Posts the exit trigger that OnGameControllerStateChanged posts when the state changes
        // from SongIntro.
        if (quitting.State == GameControllerState.SongIntro) FireTriggerEvent(Audio.PreholdFlowExit);
    }

    void OnGameControllerStateChanged(GameControllerStateChangedEvent changed)
    {
        var previous = changed.PreviousState;
        if (previous == GameControllerState.SongIntro) FireTriggerEvent(Audio.PreholdFlowExit);

        // The previous state decides which exit trigger is due. Playing, Failed and Playing again
        // gives GameplayFlowExit, FailContinueFlowEnter, FailContinueFlowExit and
        // GameplayFlowEnter.
        switch (changed.NewState)
        {
            case GameControllerState.TutorialPopups:
                if (previous == GameControllerState.Retrying) FireTriggerEvent(Audio.RetryLoadExit);
                if (previous == GameControllerState.Results) FireTriggerEvent(Audio.ResultsFlowExit);
                FireTriggerEvent(Audio.PreholdFlowEnter);
                break;
            case GameControllerState.WaitingForStart:
                FireTriggerEvent(Audio.GameplayFlowEnter);
                break;
            // Playing after WaitingForStart posts nothing, since GameplayFlowEnter was already
            // posted on entering WaitingForStart.
            case GameControllerState.Playing when previous is GameControllerState.Failed or GameControllerState.RewindForMiss:
                FireTriggerEvent(Audio.FailContinueFlowExit);
                FireTriggerEvent(Audio.GameplayFlowEnter);
                break;
            case GameControllerState.Paused:
                FireTriggerEvent(Audio.GameplayPause);
                break;
            // A change between Failed and RewindForMiss posts no GameplayFlowExit, since gameplay
            // was already left on the way into the first of them.
            case GameControllerState.Failed or GameControllerState.RewindForMiss:
                if (previous == GameControllerState.Playing) FireTriggerEvent(Audio.GameplayFlowExit);
                FireTriggerEvent(Audio.FailContinueFlowEnter);
                break;
            case GameControllerState.SongCompleteWaitingForResults:
                if (previous == GameControllerState.Playing) FireTriggerEvent(Audio.GameplayFlowExit);
                FireTriggerEvent(Audio.ResultsFlowEnter);
                break;
            // Pausing doesn't post GameplayFlowExit, so it is made up for here. Results after
            // SongCompleteWaitingForResults matches no case, because ResultsFlowEnter was posted
            // there.
            case GameControllerState.Results when previous is GameControllerState.Paused or GameControllerState.Failed:
                FireTriggerEvent(previous == GameControllerState.Paused ? Audio.GameplayFlowExit : Audio.FailContinueFlowExit);
                FireTriggerEvent(Audio.ResultsFlowEnter);
                break;
            case GameControllerState.CompleteTimeToQuit:
                FireTriggerEvent(Audio.ResultsFlowExit);
                break;
            case GameControllerState.Retrying:
                if (previous == GameControllerState.Results) FireTriggerEvent(Audio.ResultsFlowExit);
                FireTriggerEvent(Audio.RetryLoadEnter);
                break;
        }
    }
}
