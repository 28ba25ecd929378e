using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Vantor.Desktop;

/// <summary>
/// Hides duplicate clicks from SDL. An X server reports each click twice: at once for the mouse itself, and for the pointer that all mice
/// share as soon as the window manager has handled it. If the click is already over by then, SDL would take the second report for another
/// click.
/// </summary>
sealed unsafe class DuplicateClicks
{
    const int GenericEvent = 35, ButtonPress = 4, ButtonRelease = 5;

    static readonly DuplicateClicks Heard = new();

    /// <summary>Presses and releases that SDL took from a mouse, and whose duplicates may still come.</summary>
    readonly List<(int Kind, nuint Time)> taken = [];
    (int, nuint)? last;

    /// <summary>Starts to filter the reports. SDL calls both callbacks on the thread that polls events.</summary>
    public static void Suppress()
    {
        SDL_SetX11EventHook(&OnXEvent, 0);
        SDL_AddEventWatch(&OnEvent, 0);
    }

    /// <summary>
    /// Notes a report. Returns false if SDL has already accepted it from the mouse. SDL ignores some of those, and then needs the second
    /// one.
    /// </summary>
    public bool IsNew(int kind, nuint time, bool isFromMouse)
    {
        last = isFromMouse ? (kind, time) : null;
        if (isFromMouse) return true;
        var at = taken.IndexOf((kind, time));
        // Duplicates arrive in order: those of earlier reports no longer come.
        taken.RemoveRange(0, at + 1);
        return at < 0;
    }

    public void Take()
    {
        if (last is { } e) taken.Add(e);
        last = null;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool OnXEvent(nint data, nint e)
    {
        var about = (XEvent*)e;
        if (about->Type != GenericEvent || about->Kind is not (ButtonPress or ButtonRelease) || about->Click == null) return true;
        var click = about->Click;
        return Heard.IsNew(click->Kind, click->Time, click->Device == click->Source);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool OnEvent(nint data, SDL_Event* e)
    {
        if (e->Type is SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP) Heard.Take();
        return true;
    }

#pragma warning disable CS0649 // the X library fills them
    struct XEvent
    {
        public int Type;
        public nuint Serial;
        public int IsSent;
        public nint Display;
        public int Extension, Kind;
        public uint Cookie;
        public XClick* Click;
    }

    struct XClick
    {
        public int Type;
        public nuint Serial;
        public int IsSent;
        public nint Display;
        public int Extension, Kind;
        public nuint Time;
        public int Device, Source;
    }
#pragma warning restore CS0649
}
