using Kestrine.Rules.Execution;
using Kestrine.Screens.Accounts;
using Kestrine.Screens.Home;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests.Restless;

/// <summary>A player who presses, waits and leaves screens at random moments. The same seed gives the same actions.</summary>
sealed class RestlessPlayer
{
    const int Mouse = 0, FirstFinger = 1, SecondFinger = 2;

    static readonly Key[] keys =
    [
        // Enter is listed four times, so that it is chosen more often: the other keys mostly navigate.
        Key.Enter, Key.Enter, Key.Enter, Key.Enter, Key.Escape, Key.Tab, Key.Left, Key.Right, Key.Up, Key.Down, Key.PageUp, Key.PageDown,
        Key.Space,
    ];
    static readonly (int Width, int Height)[] windows = [(1080, 1920), (720, 1280), (1080, 2340), (1920, 1080), (420, 900)];
    static readonly string[] texts = ["Ada", "x", "", "Zoë 🎵", "<b>[0]</b>", "a name that is far too long for any field"];

    /// <summary>The names of buttons with which something can be won or lost.</summary>
    static readonly string[] tempting = ["Spin", "Tickets", "Join", "Buy", "Pay", "Skip"];
    /// <summary>Ways from home to screens with <see cref="tempting"/> buttons. Each lists the names of the buttons to press.</summary>
    static readonly string[][] ways = [["Events", "Prizes"], ["Events", "Info", "Prizes"], ["Events"], ["Shop"], ["Open"], ["Collection"]];

    readonly SeededGame game;
    readonly Random chance;
    readonly (int Weight, Action Do)[] moves;
    /// <summary>How often the player has pressed each button.</summary>
    readonly Dictionary<string, int> pressed = [];
    /// <summary>The position of a finger that rests on the screen, and the number of moves until it is lifted.</summary>
    (Vector2 At, int Moves) resting;
    Bot? bot;

    public RestlessPlayer(SeededGame game, Random chance)
    {
        (this.game, this.chance) = (game, chance);
        // Time can't be skipped with a server, which has a clock of its own.
        var canWaitLong = game.IsAtServer ? 0 : 1;
        moves =
        [
            (50, Tap), (6, TapTwiceAtOnce), (10, TapTwoAtOnce), (8, LeaveFinger), (6, Drag), (8, TurnWheel), (20, PressKey),
            (3, Write), (1, Resize), (2 * canWaitLong, PutWindowAway), (1, LookAway), (7 * canWaitLong, AwaitDeadline), (3, Play),
            (2 * canWaitLong, BeginAnew),
        ];
    }

    public void Move()
    {
        game.Step++;
        // The last move may have minimised the window, by leaving the game or opening a link.
        game.Send(PlatformEventKind.Restored);
        var draw = chance.Next(moves.Sum(static move => move.Weight));
        // During a play, one move in six continues the song, besides those that are chosen below. Otherwise, few songs would be played to
        // their end.
        if (SeededGame.Play != null && chance.Next(6) == 0) Play();
        else moves.First(move => (draw -= move.Weight) < 0).Do();
        if (resting.Moves > 0 && --resting.Moves == 0) game.Lift(Mouse, resting.At);
        // Half of the time, the next move follows while animations are still running.
        if (chance.Next(2) == 0) game.Frames(chance.Next(5));
        else
        {
            game.Frames(chance.Next(40));
            game.Comes(static () => !SeededGame.IsLocked, 5);
        }
    }

    /// <summary>Goes from home to a random screen where much can be pressed.</summary>
    public void SetOut()
    {
        foreach (var name in ways[chance.Next(ways.Length)])
        {
            if (SceneObject.FindAll<UIButton>().FirstOrDefault(button => button.Name == name && CanPress(button)) is not { } button) return;
            Tap(button);
            game.Frame();
            game.Comes(static () => !SeededGame.IsLocked, 5);
        }
    }

    /// <summary>Taps a random button.</summary>
    void Tap()
    {
        if (FindButton() is { } button) Tap(button);
    }

    void Tap(UIButton button)
    {
        game.Note($"tap {Name(button)}");
        game.Tap(Finger.MiddleOf(button), chance.Next(1, 4));
    }

    void TapTwiceAtOnce()
    {
        if (FindButton() is not { } button) return;
        game.Note($"tap twice {Name(button)}");
        game.Tap(Finger.MiddleOf(button), frames: 0);
        game.Tap(Finger.MiddleOf(button), frames: 0);
    }

    void TapTwoAtOnce()
    {
        if (FindButton() is not { } button) return;
        var (here, there) = (Somewhere(), Finger.MiddleOf(button));
        game.Note($"tap {here} and {Name(button)}");
        game.Touch(FirstFinger, here);
        game.Frames(chance.Next(3));
        game.Touch(SecondFinger, there);
        game.Frames(chance.Next(3));
        game.Lift(FirstFinger, here);
        game.Lift(SecondFinger, there);
    }

    void LeaveFinger()
    {
        if (resting.Moves > 0) return;
        resting = (Somewhere(), chance.Next(1, 12));
        game.Note($"leave a finger at {resting.At} for {resting.Moves - 1}");
        game.Touch(Mouse, resting.At);
        game.Frames(chance.Next(4));
        Tap();
    }

    void Drag()
    {
        var (from, to) = (Somewhere(), Anywhere());
        game.Note($"drag {from} to {to}");
        game.Touch(FirstFinger, from);
        for (var i = 1; i <= 4; i++)
        {
            game.Frame();
            Input.Inject(FirstFinger, TouchPhase.Moved, Vector2.Lerp(from, to, i / 4f));
        }
        game.Frame();
        game.Lift(FirstFinger, to);
    }

    void TurnWheel()
    {
        var (at, notches) = (Anywhere(), chance.Next(-3, 4));
        game.Note($"wheel {notches} at {at}");
        game.TurnWheel(at, notches);
    }

    void PressKey()
    {
        var key = keys[chance.Next(keys.Length)];
        game.Note($"{key}");
        game.Strike(key);
    }

    void Write()
    {
        InputField[] fields = [.. SceneObject.FindAll<InputField>().Where(static field => field.IsActiveAndEnabled)];
        if (fields.Length == 0) return;
        var (field, text) = (fields[chance.Next(fields.Length)], texts[chance.Next(texts.Length)]);
        game.Note($"write \"{text}\" into {field.Name}");
        game.Tap(field.Rect.ScreenArea.Center);
        game.Frames(2);
        game.Write(text);
        game.Frame();
        if (chance.Next(2) == 0) game.Strike(Key.Enter);
    }

    void Resize()
    {
        var (width, height) = windows[chance.Next(windows.Length)];
        game.Note($"a window of {width} x {height}");
        game.Resize(width, height);
    }

    void PutWindowAway()
    {
        var time = chance.Next(4) switch
        {
            0 => TimeSpan.FromSeconds(chance.Next(60)), 1 => TimeSpan.FromMinutes(chance.Next(120)),
            2 => TimeSpan.FromHours(chance.Next(30)), _ => TimeSpan.FromDays(chance.Next(9)),
        };
        game.Note($"put the window away for {time}");
        game.Send(PlatformEventKind.Minimised);
        game.Frames(2);
        Time.UtcNow += time;
        game.Frames(2);
        game.Send(PlatformEventKind.Restored);
    }

    void LookAway()
    {
        game.Note("look elsewhere");
        game.Send(PlatformEventKind.FocusLost);
        game.Frames(chance.Next(40));
        game.Send(PlatformEventKind.FocusGained);
    }

    /// <summary>
    /// Skips to the end of something, such as an event. The time jumps from one frame to the next, as it does after the machine has slept.
    /// </summary>
    void AwaitDeadline()
    {
        game.Frame();
        if (!SeededGame.HasSession) return;
        var now = SeededGame.Session<KestrineTime>().Timestamp;
        DateTime[] ahead = [.. Deadlines.Find().Where(end => end > now.AddSeconds(2) && end < now.AddDays(30)).Distinct().Order().Take(4)];
        if (ahead.Length == 0) return;
        var end = ahead[chance.Next(ahead.Length)];
        // Usually stops shortly before the deadline, so that the player may start something that is only completed after the deadline.
        var margin = TimeSpan.FromSeconds(chance.Next(3) == 0 ? -chance.NextDouble() : 3 * chance.NextDouble());
        game.Note($"wait until {margin.TotalSeconds:0.0} s before {end:ddd d HH:mm:ss}");
        Time.UtcNow += end - now - margin;
    }

    void BeginAnew()
    {
        game.Note("a new session");
        SeededGame.App<Signal<RestartEvent>>().Dispatch(default);
    }

    /// <summary>Begins a song, or continues it: with perfect, early or late touches, with gaps, or without any touch.</summary>
    void Play()
    {
        if (SeededGame.Play is not { } play)
        {
            if (OrdinaryPlayer.FindPlay() is not { } button) return;
            game.Note("Play");
            game.Tap(Finger.MiddleOf(button));
            return;
        }
        if (bot?.Controller != play) bot = CreateBot();
        var seconds = chance.Next(5) == 0 ? 300 : chance.Next(1, 12);
        game.Note($"play on for {seconds} s");
        game.PlayOn(bot, seconds);
    }

    Bot CreateBot()
    {
        var (late, missed, style) = (chance.NextDouble() * 0.3 - 0.15, chance.NextDouble(), chance.Next(4));
        return new(DiSceneContext.Current!.Container)
        {
            Error = style switch
            {
                0 => static _ => 0,
                1 => _ => late,
                2 => _ => chance.NextDouble() < missed ? null : late,
                _ => static _ => null,
            },
        };
    }

    /// <summary>Returns the middle of a button, or a random position.</summary>
    Vector2 Somewhere() => chance.Next(2) == 0 && FindButton() is { } button ? Finger.MiddleOf(button) : Anywhere();
    Vector2 Anywhere() => new(chance.Next(Display.Width), chance.Next(Display.Height));

    /// <summary>
    /// Returns a button that a finger could hit now, mostly the one that the player has pressed least. Null if there is none.
    /// </summary>
    UIButton? FindButton()
    {
        var buttons = SceneObject.FindAll<UIButton>();
        chance.Shuffle(buttons);
        var isCurious = chance.Next(4) > 0;
        var found = buttons.OrderBy(button => isCurious ? CountPresses(button) / (tempting.Contains(button.Name) ? 5 : 1) : 0)
            .FirstOrDefault(CanPress);
        if (found) pressed[Name(found)] = CountPresses(found) + 1;
        return found;
    }

    int CountPresses(UIButton button) => pressed.GetValueOrDefault(Name(button));

    static bool CanPress(UIButton button) => Finger.IsInReach(button) && !EndsAccount(button);

    static bool EndsAccount(UIButton button) =>
        button.Object.GetInParents<RequestAccountDeletionDialog>() is { } dialog && dialog && !dialog.Exits.Contains(button);

    static string Name(UIButton button) =>
        button.Object.GetInParents<UIScreen>() is { } screen && screen ? $"{screen.GetType().Name}/{button.Name}" : button.Name;
}
