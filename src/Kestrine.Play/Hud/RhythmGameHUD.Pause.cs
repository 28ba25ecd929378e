namespace Kestrine.Play.Hud;

// The pause menu: resume, restart or end the song.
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
    /// <summary>The handler gets a callback, which it must call if the song isn't restarted or ended after all.</summary>
    public event Action<Action> OnRestartGame = static _ => { }, OnEndGame = static _ => { };

    public StateType HudState
    {
        get => hudState;
        set
        {
            var previous = hudState;
            hudState = value;
            // After the song was resumed, the buttons can't be pressed while they fade out. Otherwise, a dialog could open while the song
            // plays.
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
        if (restartButton) Connect(restartButton, () => HideButtonsAndAsk(OnRestartGame));
        Connect(quitButton, Leave);
    }

    void Leave() => HideButtonsAndAsk(OnEndGame);

    /// <summary>Hides the buttons while a dialog asks players whether they are sure.</summary>
    void HideButtonsAndAsk(Action<Action> ask)
    {
        PauseStateButtonArea.Active = false;
        ask(() => PauseStateButtonArea.Active = true);
    }

    /// <summary>
    /// Connects a button to its action. Presses are ignored while more than one finger is on the screen: then the player is playing, and
    /// has touched the button by accident.
    /// </summary>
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

    /// <summary>
    /// Pauses or resumes the song, or leaves it if its event has ended. Always returns true, so that the HUD also handles the next press of
    /// the back button.
    /// </summary>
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
