using System.Collections;

namespace Kestrine.Play.Flow;

/// <summary>Where the configuration asks for it, the interface is drawn straight onto the screen while a song is played.</summary>
public sealed class ScreenSpaceRenderingDuringGamePlay : IDiDestroyedHandler
{
    /// <summary>The switch is slow, and the song's first frames are busy.</summary>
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
