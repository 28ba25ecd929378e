using System.Runtime.InteropServices;
using SDL;
using Vantor.Platforms;
using static SDL.SDL3;

namespace Vantor.Desktop;

/// <summary>Notifications that the operating system shows while the game runs.</summary>
sealed partial class DesktopNotices : INotices
{
    /// <summary>SDL's event for a click on a notification, which the C# binding lacks.</summary>
    internal const SDL_EventType Clicked = (SDL_EventType)0x1500;

    readonly WindowEvents events;
    /// <summary>Runs an action on the process's first thread. If the second argument is true, waits until the action has ended.</summary>
    readonly Action<Action, bool> onFirstThread;

    DesktopNotices(WindowEvents events, Action<Action, bool> onFirstThread)
    {
        this.events = events;
        this.onFirstThread = onFirstThread;
    }

    /// <summary>
    /// Connects to the system's notifications. Returns null if they would never be shown. On macOS, permission is requested only when the
    /// player turns notifications on, since the request shows the player a question.
    /// </summary>
    public static async Task<INotices?> Find(WindowEvents events, Action<Action, bool> onFirstThread)
    {
        if (OperatingSystem.IsLinux() && !await Task.Factory.StartNew(NoticeProgram.Answers, TaskCreationOptions.LongRunning)) return null;
        DesktopNotices notices = new(events, onFirstThread);
        if (OperatingSystem.IsMacOS()) return IsApplication ? notices : null;
        // The answer is awaited instead of blocking this thread: the process's first thread may be busy for as long as the player drags the
        // window's edge.
        TaskCompletionSource<bool> allowed = new();
        onFirstThread(() => allowed.SetResult(SDL_RequestNotificationPermission()), false);
        return await allowed.Task ? notices : null;
    }

    /// <summary>Whether the game runs from an application bundle (.app). macOS shows no notifications of other programs.</summary>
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
