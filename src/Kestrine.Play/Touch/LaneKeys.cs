using Quillon.UI.Console;

namespace Kestrine.Play.Touch;

/// <summary>
/// Turns keys into fingers: each lane's keys touch its perfect line, for either hand, and arrows sweep those fingers away. An arrow
/// alone sweeps through the lane that waits for a swipe. The letters are an English keyboard's: on any other, the keys in their places
/// count, so that those of neighbouring lanes lie side by side.
/// </summary>
public sealed class LaneKeys(Func<int, Vector2?> placeOfLane, Func<int> laneToSwipe)
{
    /// <summary>One for each key, and one that swipes alone.</summary>
    public const int FirstFinger = 20, FingerCount = 7;
    /// <summary>Longer than any swipe has to be.</summary>
    const float SwipeInches = 0.7f;

    static readonly Key[] keys = [Key.A, Key.S, Key.D, Key.J, Key.K, Key.L];

    readonly Vector2?[] fingers = new Vector2?[keys.Length];

    /// <summary>As the player's keyboard has it.</summary>
    public static string NameOf(Key key) => Engine.Platform.FindLetter(key).ToString();

    /// <summary>Shows a text in which "[A]" stands for that key.</summary>
    public static void Show(TamberText label, string text) =>
        label.SetLoc(TamberLang.GetTranslator(text).Bind("A", NameOf(Key.A)).Bind("S", NameOf(Key.S)).Bind("D", NameOf(Key.D))
            .Bind("J", NameOf(Key.J)).Bind("K", NameOf(Key.K)).Bind("L", NameOf(Key.L)));

    public void Start() => Input.KeyEvent += OnKey;

    public void Stop()
    {
        Input.KeyEvent -= OnKey;
        for (var i = 0; i < fingers.Length; i++) Lift(i, 0);
    }

    void OnKey(Key key, bool down, double time)
    {
        if (down && ZephConsole.HasKeyboard) return;
        var index = keys.Length - 1;
        while (index >= 0 && Engine.Platform.FindLetter(keys[index]) != key) index--;
        if (index >= 0 && down) Press(index, time);
        else if (index >= 0) Lift(index, time);
        else if (down && DirectionOf(key) is { } direction) Swipe(direction, time);
    }

    void Press(int index, double time)
    {
        if (placeOfLane(index % 3) is not { } place) return;
        fingers[index] = place;
        Input.Inject(FirstFinger + index, TouchPhase.Began, place, time);
    }

    void Lift(int index, double time)
    {
        if (fingers[index] is not { } place) return;
        fingers[index] = null;
        Input.Inject(FirstFinger + index, TouchPhase.Ended, place, time);
    }

    void Swipe(Vector2 direction, double time)
    {
        var way = direction * SwipeInches * Display.Dpi;
        var any = false;
        for (var i = 0; i < fingers.Length; i++)
        {
            if (fingers[i] is not { } place) continue;
            any = true;
            fingers[i] = place + way;
            Input.Inject(FirstFinger + i, TouchPhase.Moved, place + way, time);
        }
        if (any || placeOfLane(laneToSwipe()) is not { } start) return;
        var finger = FirstFinger + keys.Length;
        Input.Inject(finger, TouchPhase.Began, start, time);
        Input.Inject(finger, TouchPhase.Moved, start + way, time);
        Input.Inject(finger, TouchPhase.Ended, start + way, time);
    }

    static Vector2? DirectionOf(Key key) => key switch
    {
        Key.Left => new(-1, 0),
        Key.Right => new(1, 0),
        Key.Up => new(0, 1),
        Key.Down => new(0, -1),
        _ => null,
    };
}
