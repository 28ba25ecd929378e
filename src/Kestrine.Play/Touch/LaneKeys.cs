using Quillon.UI.Console;

namespace Kestrine.Play.Touch;

/// <summary>
/// Simulates fingers when keys are pressed. Each lane has two keys, one for each hand, which touch the lane at the perfect line. Arrow keys
/// swipe with these fingers or, if there are none, on the lane with the next swipe. Keys are named as on an English keyboard. On other
/// keyboards, the keys in the same places are used.
/// </summary>
/// <param name="isOnRibbon">Whether a finger holds a note that leads over several lanes.</param>
public sealed class LaneKeys(Func<int, Vector2?> placeOfLane, Func<int> laneToSwipe, Func<int, bool> isOnRibbon)
{
    /// <summary>The id of the first finger that keys simulate.</summary>
    public const int FirstFinger = 20;
    /// <summary>
    /// The number of fingers that keys can simulate. There is one more finger than there are lane keys: an arrow key that is pressed alone
    /// needs it, and a ribbon may keep its finger for a moment after its key was released.
    /// </summary>
    public const int FingerCount = 7;
    /// <summary>The length of a simulated swipe. It is longer than any note requires.</summary>
    const float SwipeInches = 0.7f;
    /// <summary>When players change keys on a ribbon, up to this many seconds may pass between the keys.</summary>
    const double KeyChange = 0.1;
    const int None = -1;

    static readonly Key[] keys = [Key.A, Key.S, Key.D, Key.J, Key.K, Key.L];

    readonly Vector2?[] fingers = new Vector2?[FingerCount];
    readonly int[] fingerOfKey = [.. keys.Select(static _ => None)];
    double lastLift;

    public static bool IsKey(int finger) => finger is >= FirstFinger and < FirstFinger + FingerCount;

    /// <summary>Returns the key's letter on the player's keyboard.</summary>
    public static string NameOf(Key key) => Engine.Platform.FindLetter(key).ToString();

    /// <summary>Shows a text in which placeholders such as "[A]" stand for the names of keys.</summary>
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
    /// Called in every frame. Lifts the fingers whose keys were released. Where a ribbon changes lanes, players can either change keys or
    /// keep the same key. So a ribbon's finger is only lifted when no key is held any more.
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
