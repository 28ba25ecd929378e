using Kestrine.Game.Tutorials;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Tutorials;

namespace Kestrine.Screens.Home;

/// <summary>
/// Detects that the player does nothing in the menus. The music stops then, and a bubble on the home screen points at the play button.
/// </summary>
public sealed class FrontendInputMonitor : IUpdatableBehaviour
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly InteractionLocker interactionLocker = null!;
    [Inject] readonly MainMenuModel mainMenuModel = null!;
    [Inject] readonly HomePopups homePopups = null!;
    [Inject] readonly GameCanvas gameCanvas = null!;
    [Inject] readonly ActionsSystem actionsSystem = null!;
    [Inject] readonly Requirements requirements = null!;

    ResultsScreenMusicIdleTimeoutMonitor idleMusic = null!;
    float ftueIdleTimerSecondCounter;
    Vector2 lastPointer;
    bool canShowIdlePlaySongBubble;

    [Inject]
    void Listen(
        IDiUpdater updater, VantorFactory vantorFactory, Signal<ContextEnabledEvent> contextEnabled,
        Signal<ContextDisabledEvent> contextDisabled)
    {
        idleMusic = vantorFactory.Instantiate<ResultsScreenMusicIdleTimeoutMonitor>();
        updater.AddUpdatable(this);
        contextEnabled.Add(_ => Begin());
        // Plays have their own music, so the music of the menus needn't be stopped.
        contextDisabled.Add(_ => idleMusic.StopMonitoring());
        Begin();
    }

    void Begin()
    {
        idleMusic.StartMonitoring();
        ftueIdleTimerSecondCounter = 0;
        canShowIdlePlaySongBubble = gameConfig.FrontEndConfig.showPlaySongBubbleTrigger != null
            && requirements.IsRequirementsMet(gameConfig.FrontEndConfig.showPlaySongBubbleRequirement);
    }

    public void Update()
    {
        idleMusic.Update();
        if (!canShowIdlePlaySongBubble) return;
        // A player who moves the mouse isn't idle.
        var isStill = Input.PointerPosition == lastPointer;
        lastPointer = Input.PointerPosition;
        ftueIdleTimerSecondCounter = isStill && IsIdlingAtHome ? ftueIdleTimerSecondCounter + Time.Delta : 0;
        if (ftueIdleTimerSecondCounter < gameConfig.FrontEndConfig.showPlaySongBubbleDelay) return;
        ftueIdleTimerSecondCounter = 0;
        // Only one bubble is shown at a time.
        if (gameCanvas.Screens.Any(static screen => screen is BaseTutorialPopupUi)) return;
        canShowIdlePlaySongBubble = false;
        if (gameConfig.FrontEndConfig.showPlaySongBubbleTrigger is { } hint && requirements.IsRequirementsMet(hint.requirement))
            actionsSystem.Run(ActionRequest.FromActions(hint.actions));
    }

    bool IsIdlingAtHome =>
        mainMenuModel.ActiveTab == MainMenuModel.Tab.Main && !interactionLocker.Locked && !homePopups.IsShowing
            && !gameCanvas.ShowingDialogs && Input.IsIdle;
}
