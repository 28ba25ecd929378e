using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Vantor.Desktop;

/// <summary>
/// Hides duplicate clicks from SDL. An X server reports each click twice: first for the mouse, and later for the pointer that all mice
/// share. If the second report comes after the end of the click, SDL would take it for another click.
/// </summary>
sealed unsafe class DuplicateClicks
{
    const int GenericEvent = 35, ButtonPress = 4, ButtonRelease = 5;

    static readonly DuplicateClicks Heard = new();

    /// <summary>Presses and releases that SDL has accepted from a mouse, and whose duplicates may still arrive.</summary>
    readonly List<(int Kind, nuint Time)> taken = [];
    (int, nuint)? last;

    /// <summary>Starts to filter the X server's reports of clicks. SDL calls the filter on the thread that polls events.</summary>
    public static void Suppress()
    {
        SDL_SetX11EventHook(&OnXEvent, 0);
        SDL_AddEventWatch(&OnEvent, 0);
    }

    /// <summary>
    /// Returns false if a reported press or release is the duplicate of one that SDL has already accepted. Reports that come from the mouse
    /// itself are never duplicates.
    /// </summary>
    public bool IsNew(int kind, nuint time, bool isFromMouse)
    {
        last = isFromMouse ? (kind, time) : null;
        if (isFromMouse) return true;
        var at = taken.IndexOf((kind, time));
        // Duplicates arrive in order, so those of earlier reports can't arrive any more.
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
