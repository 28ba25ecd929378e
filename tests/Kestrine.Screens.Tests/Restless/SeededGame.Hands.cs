using System.Globalization;
using Kestrine.Game.UI.Loading;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests.Restless;

// The player's actions, and a log of the latest ones.
sealed partial class SeededGame
{
    const int StepsToRemember = 40;

    readonly List<string> lately = [];

    public int Step { get; set; }
    /// <summary>The latest actions, one per line, each with its time and the open screens.</summary>
    public string Lately => string.Join('\n', lately);

    public void Note(string what)
    {
        lately.Add(string.Create(CultureInfo.InvariantCulture, $"{Step,4} {Time.UtcNow:ddd HH:mm:ss.f} on {Place}: {what}"));
        if (lately.Count > StepsToRemember) lately.RemoveAt(0);
    }

    /// <summary>Adds text to the latest line of the log.</summary>
    public void NoteMore(string what) => lately[^1] += ", " + what;

    /// <summary>The open screens, the topmost last. A ~ marks a screen that is opening or closing.</summary>
    public static string Place => string.Join(' ', Screens.Where(static screen => screen is not IIgnoresBackButton)
        .Select(static screen => screen.GetType().Name + (screen.State == ScreenState.Active ? "" : "~")))
        + (Play is { } play ? $" {play.CurrentState}" : "")
        + (App<LoadingScreenController>().Showing ? " (loading)" : IsLocked ? " (locked)" : "");

    public void Send(PlatformEventKind kind) => platform.Send(new(kind, 0));
    public void Write(string text) => platform.Send(new(PlatformEventKind.Text, 0, Text: text));
    public void Resize(int width, int height) => platform.Resize(width, height);

    public void TurnWheel(Vector2 at, int notches)
    {
        Input.Inject(0, TouchPhase.Moved, at);
        platform.Send(new(PlatformEventKind.Wheel, 0, Position: new(0, notches)));
    }

    public void Strike(Key key)
    {
        Input.Inject(key, true);
        Frame();
        Input.Inject(key, false);
    }

    public void Touch(int finger, Vector2 at) => Input.Inject(finger, TouchPhase.Began, at);
    public void Lift(int finger, Vector2 at) => Input.Inject(finger, TouchPhase.Ended, at);

    public void Tap(Vector2 at, int frames = 1)
    {
        const int Finger = 1;
        Touch(Finger, at);
        Frames(frames);
        Lift(Finger, at);
    }

    /// <summary>Lifts all fingers, and restores the window's size and focus.</summary>
    public void LetGo()
    {
        Send(PlatformEventKind.Restored);
        Send(PlatformEventKind.FocusGained);
        Resize(1080, 1920);
        // After one more frame, fingers that have just touched the screen are listed, too.
        Frame();
        foreach (var finger in Input.Touches)
            if (finger.IsDown) Lift(finger.Id, finger.Position);
        Frame();
    }

    /// <summary>Lets the bot play for some seconds, or until the song is paused or over.</summary>
    public void PlayOn(Bot bot, double seconds)
    {
        // A whole song is played with longer frames, to save time. Each note is still hit in a frame of its own.
        var step = Time.Step;
        if (seconds > 60) Time.Step = 0.1;
        Comes(() =>
        {
            if (!bot.Controller || bot.Controller.CurrentState >= GameControllerState.Paused) return true;
            bot.Play();
            return false;
        }, seconds);
        Time.Step = step;
    }
}
