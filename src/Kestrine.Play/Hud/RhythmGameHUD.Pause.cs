namespace Kestrine.Play.Hud;

// What pausing brings up: to go on, to begin anew, to end the song.
public sealed partial class RhythmGameHUD
{
    public enum StateType { Init, Paused, Playing }

    [Authored] UIButton pauseButton = null!;
    [Authored] UIButton resumeButton = null!;
    [Authored] UIButton? restartButton = null;
    [Authored] UIButton quitButton = null!;
    [Authored] FlowMotion pauseAnimation = null!;
    [Authored] FlowMotion resumeAnimation = null!;
    [Authored] SceneObject PauseStateRoot = null!;
    [Authored] SceneObject PauseStateButtonArea = null!;

    StateType hudState;

    public event Action OnPauseButtonPressed = static () => { };
    public event Action OnResumeButtonPressed = static () => { };
    /// <summary>Both carry a callback for a player who decides to stay.</summary>
    public event Action<Action> OnRestartGame = static _ => { }, OnEndGame = static _ => { };

    public StateType HudState
    {
        get => hudState;
        set
        {
            var previous = hudState;
            hudState = value;
            // Whoever goes on opens nothing while the buttons leave: the song would go on beneath it.
            PauseStateButtonArea.Get<CanvasGroup>()!.BlocksTouches = value == StateType.Paused;
            if ((previous, value) == (StateType.Paused, StateType.Playing))
            {
                resumeButton.Interactable = false;
                resumeAnimation.PlayFromStart();
            }
            else if ((previous, value) == (StateType.Playing, StateType.Paused))
            {
                resumeButton.Interactable = true;
                PauseStateButtonArea.Active = true;
                BeginCountdown();
                pauseAnimation.PlayFromStart();
            }
        }
    }

    void ConnectButtons()
    {
        Connect(pauseButton, () => OnPauseButtonPressed());
        Connect(resumeButton, () => OnResumeButtonPressed());
        if (restartButton) Connect(restartButton, () => MakeWay(OnRestartGame));
        Connect(quitButton, Leave);
    }

    void Leave() => MakeWay(OnEndGame);

    /// <summary>For the question whether the player is sure.</summary>
    void MakeWay(Action<Action> ask)
    {
        PauseStateButtonArea.Active = false;
        ask(() => PauseStateButtonArea.Active = true);
    }

    /// <summary>With more than one finger on the screen somebody is playing, and meant no button.</summary>
    static void Connect(UIButton button, Action pressed)
    {
        button.ClearListener();
        button.AddListener(() =>
        {
            if (CountFingers() <= 1) pressed();
        });
    }

    static int CountFingers()
    {
        var count = 0;
        foreach (var touch in Input.Touches)
            if (InputController.IsOnScreen(touch.Id)) count++;
        return count;
    }

    /// <summary>Pauses and goes on, or leaves where an event has closed meanwhile. It stays for the next press.</summary>
    public bool OnBackButton()
    {
        if (hudState == StateType.Paused)
        {
            if (!resumeButton.Object.Active) Leave();
            else if (resumeButton.Interactable) OnResumeButtonPressed();
        }
        else if (hudState == StateType.Playing) OnPauseButtonPressed();
        return true;
    }
}
