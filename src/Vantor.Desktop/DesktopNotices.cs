using System.Runtime.InteropServices;
using SDL;
using Vantor.Platforms;
using static SDL.SDL3;

namespace Vantor.Desktop;

/// <summary>What the system shows in a corner of the screen, while the game runs.</summary>
sealed partial class DesktopNotices : INotices
{
    /// <summary>The event of a click. The binding doesn't know it yet, nor the functions below.</summary>
    internal const SDL_EventType Clicked = (SDL_EventType)0x1500;

    readonly WindowEvents events;
    /// <summary>Calls it there, and waits for that if it is told to.</summary>
    readonly Action<Action, bool> onFirstThread;

    DesktopNotices(WindowEvents events, Action<Action, bool> onFirstThread) => (this.events, this.onFirstThread) = (events, onFirstThread);

    /// <summary>Null where none would ever be seen. macOS asks the player, which has to wait until they want some.</summary>
    public static async Task<INotices?> Find(WindowEvents events, Action<Action, bool> onFirstThread)
    {
        if (OperatingSystem.IsLinux() && !await Task.Factory.StartNew(NoticeProgram.Answers, TaskCreationOptions.LongRunning)) return null;
        DesktopNotices notices = new(events, onFirstThread);
        if (OperatingSystem.IsMacOS()) return IsApplication ? notices : null;
        // Nobody waits for the answer: that thread may be busy while somebody drags the window's edge.
        TaskCompletionSource<bool> allowed = new();
        onFirstThread(() => allowed.SetResult(SDL_RequestNotificationPermission()), false);
        return await allowed.Task ? notices : null;
    }

    /// <summary>macOS shows notices of applications only, not of a program that lies in a plain folder.</summary>
    static bool IsApplication =>
        Path.GetDirectoryName(Environment.ProcessPath)?.EndsWith(".app/Contents/MacOS", StringComparison.Ordinal) == true;

    public uint LastClicked => events.LastClickedNotice;

    public bool AskPermission()
    {
        var allowed = false;
        onFirstThread(() => allowed = SDL_RequestNotificationPermission(), true);
        return allowed;
    }

    public uint Show(string title, string text)
    {
        uint notice = 0;
        onFirstThread(() =>
        {
            var properties = SDL_CreateProperties();
            SDL_SetStringProperty(properties, "SDL.notification.title", title);
            SDL_SetStringProperty(properties, "SDL.notification.message", text);
            notice = SDL_ShowNotificationWithProperties(properties);
            SDL_DestroyProperties(properties);
        }, true);
        return notice;
    }

    public void Remove(uint notice) => onFirstThread(() => SDL_RemoveNotification(notice), true);

    /// <summary>It stands behind what all events begin with.</summary>
    internal static unsafe uint GetNotice(in SDL_Event e)
    {
        fixed (SDL_Event* start = &e) return *(uint*)((byte*)start + sizeof(SDL_CommonEvent));
    }

    [LibraryImport("SDL3")]
    [return: MarshalAs(UnmanagedType.I1)]
    private static partial bool SDL_RequestNotificationPermission();

    [LibraryImport("SDL3")]
    private static partial uint SDL_ShowNotificationWithProperties(SDL_PropertiesID properties);

    [LibraryImport("SDL3")]
    [return: MarshalAs(UnmanagedType.I1)]
    private static partial bool SDL_RemoveNotification(uint notice);
}
