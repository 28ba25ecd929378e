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
    /// <summary>Both carry a callback for a player who decides to stay.</summary>
    public event Action<Action> OnRestartGame = static _ => { }, OnEndGame = static _ => { };

    public StateType HudState
    {
        get => hudState;
        set
        {
            var previous = hudState;
            hudState = value;
            // After a resume the buttons take no touches while they fade out: the song would run on beneath a dialog.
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

    /// <summary>Hides the buttons while the player is asked whether they are sure.</summary>
    void MakeWay(Action<Action> ask)
    {
        PauseStateButtonArea.Active = false;
        ask(() => PauseStateButtonArea.Active = true);
    }

    /// <summary>
    /// Presses are ignored while more than one finger is on the screen: the player is playing, and didn't mean the button.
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
    /// Pauses or resumes, or leaves the song if its event has ended meanwhile. The HUD stays registered for the next press.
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
