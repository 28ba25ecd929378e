using Quillon.UI.Console;

namespace Kestrine.Play.Touch;

/// <summary>
/// Turns keys into fingers: each lane's keys touch its perfect line, for either hand, and arrows sweep those fingers away. An arrow
/// alone sweeps through the lane that waits for a swipe. The letters are an English keyboard's: on any other, the keys in their places
/// count, so that those of neighbouring lanes lie side by side.
/// </summary>
/// <param name="isOnRibbon">Whether a finger holds a note that leads over several lanes.</param>
public sealed class LaneKeys(Func<int, Vector2?> placeOfLane, Func<int> laneToSwipe, Func<int, bool> isOnRibbon)
{
    /// <summary>The ids of the fingers: one for each key, and one more for a ribbon whose key is up, or to swipe alone.</summary>
    public const int FirstFinger = 20, FingerCount = 7;
    /// <summary>Longer than any swipe has to be.</summary>
    const float SwipeInches = 0.7f;
    /// <summary>Seconds that may pass between two keys on a ribbon.</summary>
    const double KeyChange = 0.1;
    const int None = -1;

    static readonly Key[] keys = [Key.A, Key.S, Key.D, Key.J, Key.K, Key.L];

    readonly Vector2?[] fingers = new Vector2?[FingerCount];
    readonly int[] fingerOfKey = [.. keys.Select(static _ => None)];
    double lastLift;

    public static bool IsKey(int finger) => finger is >= FirstFinger and < FirstFinger + FingerCount;

    /// <summary>Returns the key's letter on the player's keyboard.</summary>
    public static string NameOf(Key key) => Engine.Platform.FindLetter(key).ToString();

    /// <summary>Shows a text in which "[A]" stands for that key.</summary>
    public static void Show(TamberText label, string text) =>
        label.SetLoc(TamberLang.GetTranslator(text).Bind("A", NameOf(Key.A)).Bind("S", NameOf(Key.S)).Bind("D", NameOf(Key.D))
            .Bind("J", NameOf(Key.J)).Bind("K", NameOf(Key.K)).Bind("L", NameOf(Key.L)));

    public void Start() => Input.KeyEvent += OnKey;

    public void Stop()
    {
        Input.KeyEvent -= OnKey;
        Array.Fill(fingerOfKey, None);
        for (var i = 0; i < fingers.Length; i++) End(i, 0);
    }

    /// <summary>
    /// In each frame. Where a ribbon changes lanes, players may change keys or keep the one that they have: its finger stays until no key
    /// is down.
    /// </summary>
    public void Update()
    {
        var isHeld = Time.Precise - lastLift < KeyChange || fingerOfKey.AsSpan().ContainsAnyExcept(None);
        for (var i = 0; i < fingers.Length; i++)
            if (!fingerOfKey.Contains(i) && !(isHeld && isOnRibbon(FirstFinger + i))) End(i, 0);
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
        var finger = Array.IndexOf(fingers, null);
        if (finger < 0 || placeOfLane(index % 3) is not { } place) return;
        fingerOfKey[index] = finger;
        fingers[finger] = place;
        Input.Inject(FirstFinger + finger, TouchPhase.Began, place, time);
    }

    void Lift(int index, double time)
    {
        var finger = fingerOfKey[index];
        if (finger == None) return;
        fingerOfKey[index] = None;
        lastLift = time;
        if (!isOnRibbon(FirstFinger + finger)) End(finger, time);
    }

    void End(int finger, double time)
    {
        if (fingers[finger] is not { } place) return;
        fingers[finger] = null;
        Input.Inject(FirstFinger + finger, TouchPhase.Ended, place, time);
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
