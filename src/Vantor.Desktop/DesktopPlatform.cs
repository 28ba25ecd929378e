using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using Silk.NET.OpenGL;
using Vantor.Desktop.Graphics;
using Vantor.Desktop.Sound;
using Vantor.Graphics;
using Vantor.Platforms;
using Vantor.Sound;
using static SDL.SDL3;

namespace Vantor.Desktop;

public sealed record WindowOptions
{
    public string Title { get; init; } = "Kestrine";
    /// <summary>The icon for the title bar and the task bar, as a PNG.</summary>
    public Stream? Icon { get; init; }
    public int Width { get; init; } = 720;
    public int Height { get; init; } = 1280;
    /// <summary>The picture's smallest aspect ratio (width by height). A glow fills the rest of a narrower window.</summary>
    public float Narrowest { get; init; } = 9 / 17f;
    /// <summary>The picture's largest aspect ratio (width by height). A glow fills the rest of a wider window.</summary>
    public float Widest { get; init; } = 9 / 16f;
    /// <summary>Whether to run without a display and a sound device. Pictures are still drawn, but not shown.</summary>
    public bool Offscreen { get; init; }
    /// <summary>Whether to allow notifications. False if no player is there to read them.</summary>
    public bool Notices { get; init; } = true;
    /// <summary>The folder for saved data. Null for the system's default one.</summary>
    public string? DataFolder { get; init; }
}

/// <summary>
/// An SDL window with OpenGL. With <see cref="Run"/>, a separate thread fetches events immediately, so that their times are exact. A
/// platform that is created directly fetches them once per frame, which can make their times up to 24 ms late.
/// </summary>
public sealed unsafe partial class DesktopPlatform : IPlatform, IDisposable
{
    readonly SDL_Window* window;
    readonly SDL_GLContextState* context;
    readonly WindowEvents events;
    readonly bool ownThread, showsNotices;
    /// <summary>
    /// The graphics device. It is created on the thread that opened the window, while the game's thread may already be starting.
    /// </summary>
    readonly TaskCompletionSource<IGraphicsDevice> device = new();
    /// <summary>Completed when the thread that opened the window no longer needs the OpenGL context.</summary>
    readonly TaskCompletionSource warmup = new();
    readonly TaskCompletionSource firstPicture = new();
    /// <summary>The connection to a Wayland desktop. 0 on all other desktops.</summary>
    readonly nint waylandDisplay;
    readonly Timer? desktopWatch;
    int secondsAlone;
    bool hasContext;
    int vsync = -1;
    (Rect Caret, PictureArea Picture) textInputPlace;
    /// <summary>
    /// The area of the current frame's picture. It only changes between frames, since a new size would replace the half-drawn picture by an
    /// empty one.
    /// </summary>
    PictureArea picture;
    long lastFrame = Stopwatch.GetTimestamp();

    public DesktopPlatform(WindowOptions? options = null) : this(options ?? new(), ownThread: false)
    {
        MakeDevice();
        hasContext = true;
    }

    DesktopPlatform(WindowOptions options, bool ownThread)
    {
        if (LacksGraphicsDevice) SystemHeap.UseLargePages();
        this.ownThread = ownThread;
        showsNotices = options.Notices;

        // Task bars show the last argument. Without it, they would show the name of the program that runs the game: "dotnet".
        SDL_SetAppMetadata(options.Title, null, options.Title);
        // Without these hints, touches would also be reported as mouse events, and a pen as touches. A pen is treated like a mouse, since
        // it has only one tip.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0"u8);
        // The click that brings the window to the front also presses the button under the pointer: "Play on", for example.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        SDL_SetHint(SDL_HINT_WINDOWS_RAW_KEYBOARD, "1"u8);
        SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0"u8);
        // The game's text fields show an input method's unfinished text. Otherwise, the input method would show it in a window of its own.
        if (UseUtf8Locale()) SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);

        HasScreen = !options.Offscreen && SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
        if (!HasScreen)
        {
            if (DrawsWithoutWindows) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen"u8);
            if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
                throw new PlatformNotSupportedException($"There is no way to open a window: {SDL_GetError()}");
        }

        if (SDL_GetCurrentVideoDriver() == "x11") DuplicateClicks.Suppress();
        waylandDisplay = SDL_GetPointerProperty(SDL_GetGlobalProperties(), SDL_PROP_GLOBAL_VIDEO_WAYLAND_WL_DISPLAY_POINTER, 0);
        if (waylandDisplay != 0) desktopWatch = new(_ => EndIfStuck(), null, 1000, 1000);

        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, 2); // forward-compatible, which macOS asks for

        var flags = SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE
            | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
        if (!HasScreen) flags |= SDL_WindowFlags.SDL_WINDOW_HIDDEN;
        var (width, height) = HasScreen ? FitScreen(options.Width, options.Height) : (options.Width, options.Height);
        window = SDL_CreateWindow(options.Title, width, height, flags);
        if (window == null) throw new PlatformNotSupportedException($"The window can't be opened: {SDL_GetError()}");
        // On Windows, SDL ignores the title bar when it centres the window, so the title bar may be off the screen.
        if (HasScreen && OperatingSystem.IsWindows()) Centre(window);
        if (!options.Offscreen) SDL_SetWindowMinimumSize(window, 180, 320);
        if (options.Icon is { } icon) SetIcon(icon);

        context = SDL_GL_CreateContext(window);
        if (context == null)
        {
            var reason = SDL_GetError();
            SDL_DestroyWindow(window); // otherwise, a black window would stay open under the error message
            throw new PlatformNotSupportedException($"OpenGL 3.3 is missing: {reason}");
        }

        if (HasScreen) Blacken();
        events = new(window, new(options.Narrowest, options.Widest));
        picture = events.Picture;
        DataFolder = options.DataFolder ?? UsualDataFolder;
    }

    void SetIcon(Stream png)
    {
        var bytes = new byte[png.Length];
        png.ReadExactly(bytes);
        fixed (byte* start = bytes)
        {
            var icon = SDL_LoadPNG_IO(SDL_IOFromConstMem((nint)start, (nuint)bytes.Length), true);
            SDL_SetWindowIcon(window, icon);
            SDL_DestroySurface(icon);
        }
    }

    /// <summary>
    /// Whether the machine has no graphics device, so that the CPU has to draw. This is known even before the driver is loaded.
    /// </summary>
    static bool LacksGraphicsDevice => OperatingSystem.IsLinux() && !Directory.Exists("/dev/dri") && !File.Exists("/dev/nvidiactl");

    /// <summary>
    /// Sets the C library's character encoding to the user's, and returns whether that is UTF-8. By default, it is ASCII, and libX11 would
    /// hang if an input method's unfinished text contained other characters, as in "Viê".
    /// </summary>
    static bool UseUtf8Locale()
    {
        const int Letters = 0; // LC_CTYPE: only the encoding, since other libraries use the formats of numbers and dates
        if (!OperatingSystem.IsLinux()) return true;
        // If the user's language isn't installed, the second call has no effect, and C.UTF-8 is used.
        _ = SetLanguage(Letters, "C.UTF-8");
        _ = SetLanguage(Letters, "");
        return LengthOfLetter("€"u8, 3) == 3; // "é" would also be one letter in the old Chinese and Japanese encodings
    }

    [LibraryImport("libc", EntryPoint = "setlocale", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint SetLanguage(int kind, string name);

    [LibraryImport("libc", EntryPoint = "mblen")]
    private static partial int LengthOfLetter(ReadOnlySpan<byte> text, nuint most);

    /// <summary>
    /// Gives an X11 window a black background. Otherwise, it would show the screen's old content until the first picture. Also makes the
    /// window keep its last picture while it is resized, instead of being emptied at each step.
    /// </summary>
    void Blacken()
    {
        var properties = SDL_GetWindowProperties(window);
        var display = SDL_GetPointerProperty(properties, SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0);
        if (display == 0) return;
        var x11Window = (nint)SDL_GetNumberProperty(properties, SDL_PROP_WINDOW_X11_WINDOW_NUMBER, 0);
        const nuint BackgroundAndGravity = 1 << 1 | 1 << 4;
        _ = Change(display, x11Window, BackgroundAndGravity, new() { Background = 0, Gravity = WindowAttributes.TopLeft });
        _ = Clear(display, x11Window);
        _ = Flush(display);
    }

    /// <summary>The fields of Xlib's XSetWindowAttributes that are used here.</summary>
    [StructLayout(LayoutKind.Explicit, Size = 112)]
    struct WindowAttributes
    {
        public const int TopLeft = 1;

        [FieldOffset(8)] public nuint Background;
        [FieldOffset(32)] public int Gravity;
    }

    [LibraryImport("libX11.so.6", EntryPoint = "XChangeWindowAttributes")]
    private static partial int Change(nint display, nint window, nuint which, in WindowAttributes attributes);

    [LibraryImport("libX11.so.6", EntryPoint = "XClearWindow")]
    private static partial int Clear(nint display, nint window);

    [LibraryImport("libX11.so.6", EntryPoint = "XFlush")]
    private static partial int Flush(nint display);

    void MakeDevice() => device.SetResult(new OpenGLDevice(GL.GetApi(name => SDL_GL_GetProcAddress(name)), () => events.Picture));

    /// <summary>The system's default folder for this user's saved games. It may turn out not to be writable.</summary>
    public static string UsualDataFolder
    {
        get
        {
            // An empty variable counts as not set, but SDL would take it for the root folder.
            if (SDL_getenv("XDG_DATA_HOME") == "") SDL_UnsetEnvironmentVariable(SDL_GetEnvironment(), "XDG_DATA_HOME");
            return Path.GetFullPath(SDL_GetPrefPath("Kestrine", "Kestrine") ?? Path.Combine(AppContext.BaseDirectory, "data"));
        }
    }

    /// <summary>
    /// Shows an error message without a running game, and waits until the player closes it. Does nothing without a screen.
    /// </summary>
    public static void ShowError(string title, string text)
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO)) return;
        if (SDL_GetCurrentVideoDriver() is not ("offscreen" or "dummy"))
            SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, text, null);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    /// <summary>
    /// Whether SDL can draw without a window. Windows and macOS lack the library for it, so a hidden window is used there.
    /// </summary>
    static bool DrawsWithoutWindows => !OperatingSystem.IsWindows() && !OperatingSystem.IsMacOS();

    /// <summary>
    /// Returns the window's size, multiplied by the screen's scale but small enough to fit on the screen. The aspect ratio stays the same.
    /// </summary>
    static (int, int) FitScreen(int width, int height)
    {
        SDL_Rect usable;
        var screen = SDL_GetPrimaryDisplay();
        if (SDL_GetCurrentVideoDriver() == "offscreen" || !SDL_GetDisplayUsableBounds(screen, &usable) || usable.h <= 0)
            return (width, height);
        // The scale is 0 if it is unknown, and 1 if sizes aren't measured in pixels.
        var enlarged = Math.Max(1, SDL_GetDisplayContentScale(screen));
        // The title bar and the lower edge need 40 pixels, which are enlarged, too.
        var fit = Math.Min(enlarged, Math.Min(usable.w / (float)width, (usable.h - 40 * enlarged) / height));
        return ((int)(width * fit), (int)(height * fit));
    }

    /// <summary>
    /// Opens a window, and runs the game on a thread of its own. The calling thread, which must be the process's first, waits for events
    /// meanwhile. With <paramref name="oneThread"/>, the calling thread does both.
    /// </summary>
    public static void Run(WindowOptions options, Action<DesktopPlatform> game, bool oneThread = false)
    {
        if (oneThread)
        {
            using var single = new DesktopPlatform(options);
            game(single);
            return;
        }

        using var platform = new DesktopPlatform(options, ownThread: true);
        Exception? failure = null;
        var done = false;

        var thread = new Thread(() =>
        {
            try { game(platform); }
            catch (Exception e) { failure = e; }
            SDL_GL_MakeCurrent(platform.window, null);
            Volatile.Write(ref done, true);
            SDL_Event wake = default;
            wake.type = (uint)SDL_EventType.SDL_EVENT_USER;
            SDL_PushEvent(&wake);
        }, 16 << 20);
        thread.Name = "Game";
        thread.Start();

        platform.WarmUp();
        while (!Volatile.Read(ref done)) platform.events.Wait(50);
        thread.Join();
        if (failure != null) System.Runtime.ExceptionServices.ExceptionDispatchInfo.Throw(failure);
    }

    /// <summary>
    /// Whether the Wayland desktop has ended before the game. SDL then asks the game to quit, but presenting another picture may block
    /// forever.
    /// </summary>
    bool HasLostDesktop => waylandDisplay != 0 && GetError(waylandDisplay) != 0;

    [LibraryImport("libwayland-client.so.0", EntryPoint = "wl_display_get_error")]
    private static partial int GetError(nint display);

    /// <summary>
    /// Ends the process if the desktop ended more than ten seconds ago: SDL may be waiting forever for the desktop's answer to a new window
    /// or a picture.
    /// </summary>
    void EndIfStuck()
    {
        if (!HasLostDesktop) return;
        secondsAlone++;
        if (secondsAlone < 10) return;
        Prefs.Save();
        Environment.Exit(1);
    }

    /// <summary>Prepares the graphics driver while the game's thread builds its first scene.</summary>
    void WarmUp()
    {
        try
        {
            MakeDevice();
            Device.WarmUp();
            SDL_GL_MakeCurrent(window, null);
            warmup.SetResult();
        }
        catch (Exception e)
        {
            device.TrySetException(e);
            warmup.SetException(e);
        }
    }

    void TakeContext()
    {
        warmup.Task.GetAwaiter().GetResult();
        if (!SDL_GL_MakeCurrent(window, context)) throw new PlatformNotSupportedException($"OpenGL can't be used here: {SDL_GetError()}");
        hasContext = true;
    }

    /// <summary>Whether there is a screen. Without one, the game still runs and draws, but can't be seen or heard.</summary>
    public bool HasScreen { get; }
    public IGraphicsDevice Graphics
    {
        get
        {
            if (!hasContext) TakeContext();
            return Device;
        }
    }

    OpenGLDevice Device => (OpenGLDevice)device.Task.GetAwaiter().GetResult();
    public IDeviceFacts Facts => field ??= new DesktopFacts(Device);
    public (int Width, int Height) Size => (picture.Width, picture.Height);
    public float RoomBeside => picture.X / (float)picture.Width;
    public string DataFolder { get; }
    public double Clock => SDL_GetTicksNS() / 1e9;

    public float RefreshRate => events.RefreshRate;

    public ISoundOutput OpenSound()
    {
        if (!HasScreen) return new SilentOutput(static () => Time.Precise);
        return new SdlSoundOutput(ownThread ? OnFirstThread : null, firstPicture.Task);
    }

    public void TakeEvents(List<PlatformEvent> into)
    {
        if (!ownThread) events.Poll();
        events.Take(into);
        // The picture's area is read after the events. So if an event reports a new window size, the area already fits it.
        picture = events.Picture;
    }

    public void Present()
    {
        if (HasLostDesktop) return;
        if (vsync != Time.VSync)
        {
            vsync = Time.VSync;
            SDL_GL_SetSwapInterval(vsync);
        }
        SDL_GL_SwapWindow(window);
        firstPicture.TrySetResult();
        if (vsync != 0 && Time.Step == null) WaitForScreen();
    }

    /// <summary>
    /// Keeps the frame rate near the screen's refresh rate, even if the driver or display ignores vertical synchronisation.
    /// </summary>
    void WaitForScreen()
    {
        var refresh = RefreshRate is > 0 and var rate ? rate : 60;
        var due = lastFrame + (long)(0.9 * vsync / refresh * Stopwatch.Frequency);
        var now = Stopwatch.GetTimestamp();
        if (due > now) SDL_DelayNS((ulong)((due - now) * (1e9 / Stopwatch.Frequency)));
        // CatchUp is called after the sleep, when most of the wait is over: some drivers keep the processor busy while they wait.
        Device.CatchUp();
        // A sleep ends a little late, so the next one is shortened. This keeps the frame rate steady without a busy wait.
        lastFrame = Math.Max(due, Stopwatch.GetTimestamp() - Stopwatch.Frequency / 5000);
    }

    public void SetTextInput(bool on) => OnFirstThread(() =>
    {
        if (on) SDL_StartTextInput(window);
        else SDL_StopTextInput(window);
    }, wait: false);

    public void PlaceTextInput(Rect caret)
    {
        // The picture's area is compared, too: resizing the window can move it while the caret stays in place within the picture.
        var place = (caret, events.Picture);
        if (place == textInputPlace) return;
        textInputPlace = place;
        OnFirstThread(() =>
        {
            var area = events.ToWindow(caret);
            SDL_SetTextInputArea(window, &area, 0);
        }, wait: false);
    }

    public Key FindLetter(Key english) => events.Letters[english - Key.A];

    public string ClipboardText
    {
        get
        {
            var text = "";
            OnFirstThread(() => text = SDL_GetClipboardText() ?? "");
            return text;
        }
        set => OnFirstThread(() => SDL_SetClipboardText(value));
    }

    public bool OpenAddress(string url)
    {
        // Only web and mail addresses are opened: otherwise a text could start a program or open a file.
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || address.Scheme is not ("https" or "http" or "mailto")) return false;
        var opened = false;
        OnFirstThread(() => opened = SDL_OpenURL(address.AbsoluteUri));
        return opened;
    }

    public bool OpenFolder(string path)
    {
        if (!Directory.Exists(path)) return false;
        path += Path.DirectorySeparatorChar;
        // Windows would decode the address of a folder with its old code page, in which "é" is another letter. So it gets the path itself.
        var place = OperatingSystem.IsWindows() ? path : new Uri(path).AbsoluteUri;
        var opened = false;
        OnFirstThread(() => opened = SDL_OpenURL(place));
        return opened;
    }

    public void LimitAspect(AspectRange? shape)
    {
        events.LimitAspect(shape);
        picture = events.Picture;
    }

    public void KeepScreenAwake(bool on) => OnFirstThread(() =>
    {
        if (on) SDL_DisableScreenSaver();
        else SDL_EnableScreenSaver();
    }, wait: false);

    /// <summary>Brings the window in front of other programs' windows.</summary>
    public void BringForward() => OnFirstThread(() => BringForward(window));

    internal static void BringForward(SDL_Window* window)
    {
        // This is only done if the window is minimised: restoring a maximised window would shrink it.
        if ((SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0) SDL_RestoreWindow(window);
        SDL_SyncWindow(window); // waits until the restored position is known
        BringIntoSight(window);
        SDL_RaiseWindow(window);
    }

    /// <summary>
    /// Centres the window if hardly any of it can be seen: when a screen is unplugged, some window managers leave its windows where they
    /// were, or show only a strip of them at the edge of another screen.
    /// </summary>
    static void BringIntoSight(SDL_Window* window)
    {
        SDL_Rect place, screen, seen;
        SDL_GetWindowPosition(window, &place.x, &place.y);
        SDL_GetWindowSize(window, &place.w, &place.h);
        SDL_GetDisplayUsableBounds(SDL_GetDisplayForWindow(window), &screen); // of the nearest screen
        SDL_GetRectIntersection(&place, &screen, &seen);
        if (seen.w < place.w / 4 || seen.h < place.h / 4) Centre(window);
    }

    /// <summary>Centres the window on its screen, but keeps its title bar visible.</summary>
    static void Centre(SDL_Window* window)
    {
        SDL_Rect screen;
        int width, height, titleBar;
        if (!SDL_GetDisplayUsableBounds(SDL_GetDisplayForWindow(window), &screen)) return;
        SDL_GetWindowSize(window, &width, &height);
        SDL_GetWindowBordersSize(window, &titleBar, null, null, null);
        SDL_SetWindowPosition(window, screen.x + (screen.w - width) / 2, screen.y + Math.Max(titleBar, (screen.h - height) / 2));
    }

    public Task<INotices?> Notices =>
        field ??= HasScreen && showsNotices ? DesktopNotices.Find(events, OnFirstThread) : Task.FromResult<INotices?>(null);

    public bool MayBeMinimised => waylandDisplay != 0 && events.HasLostFocus;
    public void Minimise() => OnFirstThread(() => SDL_MinimizeWindow(window));
    public void Quit() => events.Add(new(PlatformEventKind.QuitRequested, Clock));

    /// <summary>Runs the call on the thread that opened the window, since the window system accepts calls only from that thread.</summary>
    void OnFirstThread(Action call) => OnFirstThread(call, wait: true);

    /// <param name="wait">
    /// Whether to wait for the call's end. Should only be true if its result is needed: the thread may be busy for as long as the player
    /// drags the window's edge.
    /// </param>
    void OnFirstThread(Action call, bool wait)
    {
        if (ownThread) SDL_RunOnMainThread(&Invoke, GCHandle.ToIntPtr(GCHandle.Alloc(call)), wait);
        else call();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Invoke(nint call)
    {
        var handle = GCHandle.FromIntPtr(call);
        ((Action)handle.Target!)();
        handle.Free();
    }

    public void Dispose()
    {
        // This waits until the timer's callback has ended, since the callback uses the display connection.
        desktopWatch?.DisposeAsync().AsTask().Wait();
        events.Dispose();
        SDL_GL_DestroyContext(context);
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }
}
