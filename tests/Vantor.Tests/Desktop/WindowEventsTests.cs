using System.Numerics;
using SDL;
using Vantor.Desktop;
using Vantor.Platforms;
using static SDL.SDL3;

namespace Vantor.Tests.Desktop;

/// <summary>Sends the window system's events to a window that is twice as wide as its picture may be.</summary>
public sealed unsafe class WindowEventsTests : IDisposable
{
    readonly DesktopPlatform platform;
    readonly List<PlatformEvent> events = [];

    public WindowEventsTests()
    {
        FirstThread.SkipWhereNeeded();
        platform = new(new()
        {
            Offscreen = true,
            Width = 200,
            Height = 100,
            Narrowest = 0.5f,
            Widest = 1,
            DataFolder = Path.GetTempPath(),
        });
        platform.TakeEvents(events);
    }

    public void Dispose() => platform.Dispose();

    List<PlatformEvent> Send(params SDL_Event[] events)
    {
        foreach (var e in events)
        {
            var copy = e;
            SDL_PushEvent(&copy);
        }
        this.events.Clear();
        platform.TakeEvents(this.events);
        return this.events;
    }

    static SDL_Event Finger(SDL_EventType type, ulong id, float x, float y, ulong time = 0)
    {
        SDL_Event e = default;
        e.tfinger.type = type;
        (e.tfinger.fingerID, e.tfinger.x, e.tfinger.y, e.tfinger.timestamp) = ((SDL_FingerID)id, x, y, time);
        return e;
    }

    [Fact]
    public void Touches_have_small_finger_ids_and_positions_relative_to_the_picture()
    {
        Assert.Equal((100, 100), platform.Size);
        Assert.Equal(0.5f, platform.RoomBeside);
        var seen = Send(
            Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 7000, 0.5f, 0.25f, 1_000_000),
            Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 8000, 0.25f, 0),
            Finger(SDL_EventType.SDL_EVENT_FINGER_UP, 7000, 0.5f, 0.25f),
            Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 9000, 0.75f, 1));
        Assert.Equal([1, 2, 1, 1], seen.Select(e => e.Finger));
        Assert.Equal([new(50, 75), new(0, 100), new(50, 75), new(100, 0)], seen.Select(e => e.Position));
        Assert.Equal(0.001, seen[0].Time, 0.005);
    }

    [Fact]
    public void The_aspect_limit_of_the_picture_applies_when_the_window_is_resized()
    {
        platform.LimitAspect(AspectRange.Of(1, 1));
        Resize(100, 400);
        Assert.Equal((100, 100), platform.Size);
        platform.LimitAspect(null);
        Assert.Equal((100, 200), platform.Size);
        Assert.Contains(Send(), static e => e.Kind == PlatformEventKind.Resized);
    }

    [Fact]
    public void The_picture_gets_the_new_size_of_the_window_only_in_the_next_frame()
    {
        SDL_SetWindowSize(SDL_GetWindows()![0], 50, 100);
        SDL_Event changed = default;
        changed.window.type = SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED;
        SDL_PushEvent(&changed);
        // Drops the event: while the window's edge is dragged, Windows and macOS don't let the game fetch it.
        SDL_FlushEvent(changed.type);
        Assert.Equal(((100, 100), 0.5f), (platform.Size, platform.RoomBeside));
        platform.TakeEvents(events);
        Assert.Equal(((50, 100), 0), (platform.Size, platform.RoomBeside));
    }

    void Resize(int width, int height)
    {
        SDL_SetWindowSize(SDL_GetWindows()![0], width, height);
        SDL_Event changed = default;
        changed.window.type = SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED;
        Send(changed);
    }

    [Fact]
    public void A_lifted_finger_is_ignored_after_the_window_has_lost_the_focus()
    {
        SDL_Event press = default, release = default, leave = default;
        press.button.type = SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN;
        release.button.type = SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP;
        press.button.button = release.button.button = 1;
        leave.type = (uint)SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST;
        var seen = Send(press, Finger(SDL_EventType.SDL_EVENT_FINGER_DOWN, 5, 0.5f, 0.5f), leave,
            release, Finger(SDL_EventType.SDL_EVENT_FINGER_UP, 5, 0.5f, 0.5f));
        Assert.Equal([PlatformEventKind.TouchBegan, PlatformEventKind.TouchBegan, PlatformEventKind.FocusLost], seen.Select(e => e.Kind));
    }

    [Fact]
    public void Only_web_and_mail_addresses_are_opened()
    {
        Assert.False(platform.OpenAddress("file:///etc/passwd"));
        Assert.False(platform.OpenAddress("nonsense"));
    }

    [Theory]
    [InlineData(SDL_Scancode.SDL_SCANCODE_F11, SDL_Keymod.SDL_KMOD_NONE, false)]
    [InlineData(SDL_Scancode.SDL_SCANCODE_RETURN, SDL_Keymod.SDL_KMOD_LALT, false)]
    [InlineData(SDL_Scancode.SDL_SCANCODE_RETURN, SDL_Keymod.SDL_KMOD_NONE, true)]
    [InlineData(SDL_Scancode.SDL_SCANCODE_COMMA, SDL_Keymod.SDL_KMOD_NONE, true)]
    public void Full_screen_shortcuts_do_not_reach_the_game(SDL_Scancode code, SDL_Keymod mod, bool isHeard)
    {
        SDL_Event press = default;
        press.key.type = SDL_EventType.SDL_EVENT_KEY_DOWN;
        (press.key.scancode, press.key.mod, press.key.down) = (code, mod, true);
        Assert.Equal(isHeard, Send(press).Any(e => e.Kind == PlatformEventKind.KeyDown));
    }
}
