using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using Vantor.Platforms;
using static SDL.SDL3;
using Vantor.Desktop.Graphics;

namespace Vantor.Desktop;

/// <summary>Converts the window's events into the engine's, and keeps them until the next frame fetches them.</summary>
sealed unsafe class WindowEvents : IDisposable
{
    const int MouseFinger = 0, MostFingers = 11;

    readonly List<PlatformEvent> waiting = [];
    readonly Lock gate = new();
    // SDL's id of each finger, at the index by which the engine knows the finger. 0 if the index is free.
    readonly ulong[] fingers = new ulong[MostFingers];
    readonly SDL_Window* window;
    readonly GCHandle self;
    readonly AspectRange usualShape;
    AspectRange shape;
    PictureArea picture;
    bool mouseDown, isMinimised;
    double leastLead = double.MaxValue;

    public WindowEvents(SDL_Window* window, AspectRange shape)
    {
        this.window = window;
        usualShape = shape;
        this.shape = shape;
        Measure();
        FindRefreshRate();
        self = GCHandle.Alloc(this);
        SDL_AddEventWatch(&FollowSize, GCHandle.ToIntPtr(self));
    }

    public void Dispose()
    {
        SDL_RemoveEventWatch(&FollowSize, GCHandle.ToIntPtr(self));
        self.Free();
    }

    /// <summary>
    /// Updates the picture's area even while the player drags the window's edge. Windows and macOS block the polling thread then, but SDL
    /// still calls this method.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool FollowSize(nint self, SDL_Event* e)
    {
        if (e->Type != SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED) return true;
        var events = (WindowEvents)GCHandle.FromIntPtr(self).Target!;
        events.Measure();
        events.Add(new(PlatformEventKind.Resized, e->common.timestamp / 1e9));
        return true;
    }

    /// <summary>The keys at the positions of A to Z on an English keyboard.</summary>
    public Key[] Letters { get; private set; } = KeyMap.ReadLetters();

    /// <summary>The refresh rate of the window's current screen. 0 if it is unknown.</summary>
    public float RefreshRate { get; private set; }

    /// <summary>The id of the notification that was clicked last. 0 if there is none.</summary>
    public uint LastClickedNotice { get; private set; }

    /// <summary>Whether the window has lost the focus. Always false on systems without focus, such as those without a keyboard.</summary>
    public bool HasLostFocus { get; private set; }

    public PictureArea Picture { get { lock (gate) return picture; } }

    public void Wait(int milliseconds)
    {
        SDL_Event e;
        if (!SDL_WaitEventTimeout(&e, milliseconds)) return;
        // Windows reports the mouse and touches immediately, but with times that are up to 16 ms too early. Keys have their exact time.
        if (OperatingSystem.IsWindows() && e.Type is not (SDL_EventType.SDL_EVENT_KEY_DOWN or SDL_EventType.SDL_EVENT_KEY_UP))
            e.common.timestamp = SDL_GetTicksNS();
        Translate(ref e);
    }

    public void Poll()
    {
        SDL_Event e;
        while (SDL_PollEvent(&e)) Translate(ref e);
    }

    public void Take(List<PlatformEvent> into)
    {
        lock (gate)
        {
            into.AddRange(waiting);
            waiting.Clear();
        }
    }

    public void Add(in PlatformEvent e)
    {
        lock (gate) waiting.Add(e);
    }

    void Translate(ref SDL_Event e)
    {
        var time = GetTime(e);
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when e.button.button == 1:
                mouseDown = true;
                AddTouch(PlatformEventKind.TouchBegan, time, MouseFinger, FromWindow(e.button.x, e.button.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when e.button.button == 1 && mouseDown:
                mouseDown = false;
                AddTouch(PlatformEventKind.TouchEnded, time, MouseFinger, FromWindow(e.button.x, e.button.y));
                break;
            // If no button is pressed, this only gives the pointer's position.
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                SDL_ShowCursor();
                AddTouch(PlatformEventKind.TouchMoved, time, MouseFinger, FromWindow(e.motion.x, e.motion.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                Add(new(PlatformEventKind.Wheel, time, Position: new(e.wheel.x, e.wheel.y)));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN or SDL_EventType.SDL_EVENT_FINGER_MOTION
                or SDL_EventType.SDL_EVENT_FINGER_UP or SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                AddFinger(e.Type, time, (ulong)e.tfinger.fingerID + 1, FromFraction(e.tfinger.x, e.tfinger.y));
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when AsksForFullScreen(e.key):
                if (!e.key.repeat)
                    SDL_SetWindowFullscreen(window, (SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) == 0);
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN or SDL_EventType.SDL_EVENT_KEY_UP when !e.key.repeat:
                // The pointer would cover the picture while the player uses keys. It is shown again when it moves.
                SDL_HideCursor();
                var kind = e.Type == SDL_EventType.SDL_EVENT_KEY_DOWN ? PlatformEventKind.KeyDown : PlatformEventKind.KeyUp;
                Add(new(kind, time, Key: KeyMap.From(e.key.scancode, e.key.key)));
                break;
            case SDL_EventType.SDL_EVENT_KEYMAP_CHANGED: Letters = KeyMap.ReadLetters(); break;
            // The text must be read here: its memory is only valid during the event.
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                Add(new(PlatformEventKind.Text, time, Text: e.text.GetText()));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                Add(new(PlatformEventKind.Composition, time, Text: e.edit.GetText()));
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED or SDL_EventType.SDL_EVENT_DISPLAY_CURRENT_MODE_CHANGED:
                FindRefreshRate();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED:
                isMinimised = true;
                Add(new(PlatformEventKind.Minimised, time));
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED when isMinimised:
                isMinimised = false;
                Add(new(PlatformEventKind.Restored, time));
                break;
            // The clicked notification's id must be known before the game is told that its window is active again.
            case DesktopNotices.Clicked:
                LastClickedNotice = DesktopNotices.GetNotice(e);
                DesktopPlatform.BringForward(window);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                HasLostFocus = true;
                ForgetTouches();
                Add(new(PlatformEventKind.FocusLost, time));
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                HasLostFocus = false;
                Add(new(PlatformEventKind.FocusGained, time));
                break;
            case SDL_EventType.SDL_EVENT_QUIT: Add(new(PlatformEventKind.QuitRequested, time)); break;
            case SDL_EventType.SDL_EVENT_LOW_MEMORY: Add(new(PlatformEventKind.LowMemory, time)); break;
        }
    }

    /// <summary>
    /// Returns the time at which the player acted, on SDL's clock. On Wayland, event times come from another clock, which may fall behind
    /// SDL's by 60 ms per hour. This difference is added: otherwise, hits would count as early.
    /// </summary>
    double GetTime(in SDL_Event e)
    {
        // The corrected time is read first, so that an interruption between the two readings can only increase the lead. The smallest lead
        // is used.
        var corrected = Stopwatch.GetElapsedTime(0).TotalSeconds;
        var now = SDL_GetTicksNS() / 1e9;
        var lead = now - corrected;
        leastLead = Math.Min(leastLead, lead);
        return Math.Min(now, e.common.timestamp / 1e9 + lead - leastLead);
    }

    /// <summary>Whether this is F11 or Alt+Enter. The window handles these itself, and doesn't pass them to the game.</summary>
    static bool AsksForFullScreen(in SDL_KeyboardEvent key) =>
        key.scancode == SDL_Scancode.SDL_SCANCODE_F11 || key.scancode == SDL_Scancode.SDL_SCANCODE_RETURN
            && (key.mod & SDL_Keymod.SDL_KMOD_ALT) != 0;

    void AddTouch(PlatformEventKind kind, double time, int finger, Vector2 position) => Add(new(kind, time, finger, position));

    void AddFinger(SDL_EventType type, double time, ulong id, Vector2 position)
    {
        var finger = Array.IndexOf(fingers, id, 1);
        if (type == SDL_EventType.SDL_EVENT_FINGER_DOWN)
        {
            if (finger < 0) finger = Array.IndexOf(fingers, 0ul, 1);
            if (finger < 0) return;
            fingers[finger] = id;
            AddTouch(PlatformEventKind.TouchBegan, time, finger, position);
            return;
        }

        if (finger < 0) return;
        if (type == SDL_EventType.SDL_EVENT_FINGER_MOTION)
        {
            AddTouch(PlatformEventKind.TouchMoved, time, finger, position);
            return;
        }

        fingers[finger] = 0;
        AddTouch(
            type == SDL_EventType.SDL_EVENT_FINGER_UP ? PlatformEventKind.TouchEnded : PlatformEventKind.TouchCanceled, time, finger,
            position);
    }

    /// <summary>
    /// Forgets pressed buttons and touches: their release isn't reported while another window has the focus. The engine releases them by
    /// itself.
    /// </summary>
    void ForgetTouches()
    {
        mouseDown = false;
        Array.Clear(fingers);
    }

    void FindRefreshRate()
    {
        var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(window));
        RefreshRate = mode == null ? 0 : mode->refresh_rate;
    }

    void Measure()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(window, &width, &height);
        lock (gate) Place(width, height);
    }

    void Place(int width, int height)
    {
        var (w, h) = shape.FitInto(width, height);
        picture = new((width - w) / 2, (height - h) / 2, w, h, width, height);
    }

    public void LimitAspect(AspectRange? shape)
    {
        lock (gate)
        {
            this.shape = shape ?? usualShape;
            Place(picture.WindowWidth, picture.WindowHeight);
            waiting.Add(new(PlatformEventKind.Resized, 0));
        }
    }

    Vector2 FromWindow(float x, float y)
    {
        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        return FromFraction(x / Math.Max(1, width), y / Math.Max(1, height));
    }

    /// <summary>Converts an area from the picture's pixels to the window's own units, with y downwards.</summary>
    public SDL_Rect ToWindow(Rect area)
    {
        var p = Picture;
        var density = SDL_GetWindowPixelDensity(window);
        return new()
        {
            x = (int)((p.X + area.X) / density), y = (int)((p.WindowHeight - p.Y - area.Max.Y) / density),
            w = (int)(area.Width / density), h = (int)(area.Height / density),
        };
    }

    /// <summary>Converts a point from fractions of the window, with y downwards, to the picture's pixels.</summary>
    Vector2 FromFraction(float x, float y)
    {
        var p = Picture;
        return new(x * p.WindowWidth - p.X, (1 - y) * p.WindowHeight - p.Y);
    }
}
