using System.Collections;

namespace Kestrine.Play.Flow;

/// <summary>Draws the interface straight onto the screen while a song is played, if the configuration says so.</summary>
public sealed class ScreenSpaceRenderingDuringGamePlay : IDiDestroyedHandler
{
    /// <summary>
    /// The number of frames before the canvas is drawn straight onto the screen. This change takes long, and the song's first frames are
    /// slow already.
    /// </summary>
    const int FramesBeforeSwitch = 5;

    readonly EventBus eventBus;
    readonly GameCanvas gameCanvas;
    readonly ICoroutineRunner coroutineRunner;
    bool needToUnSet;

    public ScreenSpaceRenderingDuringGamePlay(
        EventBus eventBus, GameCanvas gameCanvas, GameConfig gameConfig, ICoroutineRunner coroutineRunner, IDiDestroyer destroyer)
    {
        this.eventBus = eventBus;
        this.gameCanvas = gameCanvas;
        this.coroutineRunner = coroutineRunner;
        if (gameCanvas.ScreenSpaceRenderMode || !gameConfig.Gameplay.useScreenSpaceUI) return;
        eventBus.AddListener<GameControllerStateChangedEvent>(OnStateChanged);
        destroyer.AddDestroyable(this);
    }

    public void OnDiDestroyed()
    {
        eventBus.RemoveListener<GameControllerStateChangedEvent>(OnStateChanged);
        SwitchBack();
    }

    void OnStateChanged(GameControllerStateChangedEvent changed)
    {
        switch (changed.NewState)
        {
            case GameControllerState.WaitingForStart:
                needToUnSet = true;
                coroutineRunner.StartCoroutine(SwitchSoon());
                break;
            case GameControllerState.SongCompleteWaitingForResults or GameControllerState.Results:
                SwitchBack();
                break;
        }
    }

    IEnumerator SwitchSoon()
    {
        for (var i = 0; i < FramesBeforeSwitch; i++) yield return null;
        if (needToUnSet) gameCanvas.ScreenSpaceRenderMode = true;
    }

    void SwitchBack()
    {
        if (!needToUnSet) return;
        needToUnSet = false;
        if (gameCanvas) gameCanvas.ScreenSpaceRenderMode = false;
    }
}
