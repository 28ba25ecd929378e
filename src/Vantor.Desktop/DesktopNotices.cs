using System.Runtime.InteropServices;
using SDL;
using Vantor.Platforms;
using static SDL.SDL3;

namespace Vantor.Desktop;

/// <summary>Notifications that the operating system shows while the game runs.</summary>
sealed partial class DesktopNotices : INotices
{
    /// <summary>SDL's event for a click on a notification. The C# binding lacks it, as well as the functions below.</summary>
    internal const SDL_EventType Clicked = (SDL_EventType)0x1500;

    readonly WindowEvents events;
    /// <summary>Runs an action on the process's first thread. If the second argument is true, it waits until that is done.</summary>
    readonly Action<Action, bool> onFirstThread;

    DesktopNotices(WindowEvents events, Action<Action, bool> onFirstThread) => (this.events, this.onFirstThread) = (events, onFirstThread);

    /// <summary>
    /// Null if notifications would never be shown. On macOS, permission is only requested once the player wants notifications, since the
    /// system then asks them.
    /// </summary>
    public static async Task<INotices?> Find(WindowEvents events, Action<Action, bool> onFirstThread)
    {
        if (OperatingSystem.IsLinux() && !await Task.Factory.StartNew(NoticeProgram.Answers, TaskCreationOptions.LongRunning)) return null;
        DesktopNotices notices = new(events, onFirstThread);
        if (OperatingSystem.IsMacOS()) return IsApplication ? notices : null;
        // No thread is blocked meanwhile: the first one may be busy while the player drags the window's edge.
        TaskCompletionSource<bool> allowed = new();
        onFirstThread(() => allowed.SetResult(SDL_RequestNotificationPermission()), false);
        return await allowed.Task ? notices : null;
    }

    /// <summary>Whether the game is an application: macOS shows no notices of a program that lies in a plain folder.</summary>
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

    /// <summary>Reads the notification's id, which follows the fields that all events have in common.</summary>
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
