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
    /// <summary>A PNG, for the title bar and whatever lists windows.</summary>
    public Stream? Icon { get; init; }
    public int Width { get; init; } = 720;
    public int Height { get; init; } = 1280;
    /// <summary>
    /// Aspect ratios (width by height) of the narrowest and widest picture. In other windows, a blurred glow fills the space beside the
    /// picture; the game doesn't know of it.
    /// </summary>
    public float Narrowest { get; init; } = 9 / 17f;
    public float Widest { get; init; } = 9 / 16f;
    /// <summary>Draws for real, but shows nothing, makes no sound, and needs neither display nor device.</summary>
    public bool Offscreen { get; init; }
    /// <summary>Whether to allow notifications. False if no player is there to read them.</summary>
    public bool Notices { get; init; } = true;
    /// <summary>Folder for saved data. Null for the system's default one.</summary>
    public string? DataFolder { get; init; }
}

/// <summary>
/// An SDL window with OpenGL. <see cref="Run"/> keeps the process's first thread for events, since they get their time when they are
/// fetched: if that was done once per frame, it could be up to 24 ms late. A platform that is created directly does everything on the
/// thread that created it.
/// </summary>
public sealed unsafe partial class DesktopPlatform : IPlatform, IDisposable
{
    readonly SDL_Window* window;
    readonly SDL_GLContextState* context;
    readonly WindowEvents events;
    readonly bool ownThread, showsNotices;
    /// <summary>Made by the thread that opened the window. The game begins meanwhile.</summary>
    readonly TaskCompletionSource<IGraphicsDevice> device = new();
    /// <summary>Ends when the thread that opened the window needs the context no more.</summary>
    readonly TaskCompletionSource warmup = new();
    readonly TaskCompletionSource firstPicture = new();
    /// <summary>0 on any other desktop.</summary>
    readonly nint waylandDisplay;
    readonly Timer? desktopWatch;
    int secondsAlone;
    bool hasContext;
    int vsync = -1;
    (Rect Caret, PictureArea Picture) textInputPlace;
    /// <summary>
    /// The picture's area as the game knows it, updated once per frame. If its size changed within a frame, the half-drawn picture would be
    /// replaced by an empty one, and stay in graphics memory. The finished picture is drawn to the window's area at that time.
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
        // Otherwise, touches would also be reported as mouse events, and a pen as touches. A pen has only one tip, and so is treated like a
        // mouse.
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0"u8);
        // The click that brings the focus back is meant for what lies under it, too: "Play on", for example.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        SDL_SetHint(SDL_HINT_WINDOWS_RAW_KEYBOARD, "1"u8);
        SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0"u8);
        // Text fields show by themselves what an input method is working on. Otherwise it does, in a window of its own.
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
        // Other desktops place a window with its title bar. Here SDL has centred the picture, and what is above it may lie off the screen.
        if (HasScreen && OperatingSystem.IsWindows()) Centre(window);
        if (!options.Offscreen) SDL_SetWindowMinimumSize(window, 180, 320);
        if (options.Icon is { } icon) SetIcon(icon);

        context = SDL_GL_CreateContext(window);
        if (context == null)
        {
            var reason = SDL_GetError();
            SDL_DestroyWindow(window); // otherwise a black window would stay behind the error message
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

    /// <summary>Whether the processor draws: the driver isn't loaded yet, but there is no device that it could use.</summary>
    static bool LacksGraphicsDevice => OperatingSystem.IsLinux() && !Directory.Exists("/dev/dri") && !File.Exists("/dev/nvidiactl");

    /// <summary>
    /// Sets the C library's character encoding, and returns whether it is UTF-8, as in SDL. libX11 uses it to step through an input
    /// method's unfinished text, and at an unknown character goes back instead of forward: "Viê" caused an endless loop. By default, the C
    /// library only knows ASCII.
    /// </summary>
    static bool UseUtf8Locale()
    {
        const int Letters = 0; // LC_CTYPE: not the formats of numbers and dates, which other libraries use
        if (!OperatingSystem.IsLinux()) return true;
        // SDL opens the input method in the user's language, or in C.UTF-8 if that isn't installed.
        _ = SetLanguage(Letters, "C.UTF-8");
        _ = SetLanguage(Letters, "");
        return LengthOfLetter("€"u8, 3) == 3; // "é" would also be a letter in the old Chinese and Japanese codes
    }

    [LibraryImport("libc", EntryPoint = "setlocale", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint SetLanguage(int kind, string name);

    [LibraryImport("libc", EntryPoint = "mblen")]
    private static partial int LengthOfLetter(ReadOnlySpan<byte> text, nuint most);

    /// <summary>
    /// Gives an X11 window a black background. Otherwise, it would show the old content of the screen until the first picture, which would
    /// also have to wait for the window's memory. The gravity keeps the last picture while the window is resized; otherwise, each step
    /// would empty the window.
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

    /// <summary>The system's default folder for this user's saved games. Whether it is writable is only known after an attempt.</summary>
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
    public static void Tell(string title, string text)
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO)) return;
        if (SDL_GetCurrentVideoDriver() is not ("offscreen" or "dummy"))
            SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, text, null);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    /// <summary>Whether SDL can draw without a window. Windows and macOS lack the library for it; there, a hidden window serves.</summary>
    static bool DrawsWithoutWindows => !OperatingSystem.IsWindows() && !OperatingSystem.IsMacOS();

    /// <summary>
    /// Returns the window's size, enlarged like everything on the screen, but small enough to fit it. The shape stays the same.
    /// </summary>
    static (int, int) FitScreen(int width, int height)
    {
        SDL_Rect usable;
        var screen = SDL_GetPrimaryDisplay();
        if (SDL_GetCurrentVideoDriver() == "offscreen" || !SDL_GetDisplayUsableBounds(screen, &usable) || usable.h <= 0)
            return (width, height);
        // The scale is 0 where it is unknown, and 1 where sizes aren't counted in pixels.
        var enlarged = Math.Max(1, SDL_GetDisplayContentScale(screen));
        // The title bar and the lower edge need 40 pixels, enlarged like the rest.
        var fit = Math.Min(enlarged, Math.Min(usable.w / (float)width, (usable.h - 40 * enlarged) / height));
        return ((int)(width * fit), (int)(height * fit));
    }

    /// <summary>
    /// Opens a window and runs the game on a thread of its own, while this one, which must be the process's first, waits for events.
    /// With <paramref name="oneThread"/> both share this one.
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
    /// Ends the process if the desktop has been gone for ten seconds: SDL may be waiting forever for its answer to a new window or a
    /// picture.
    /// </summary>
    void EndIfStuck()
    {
        if (!HasLostDesktop || ++secondsAlone < 10) return;
        Prefs.Save();
        Environment.Exit(1);
    }

    /// <summary>While the game's thread builds its first scene, this one has the driver get ready.</summary>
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

    /// <summary>Whether there is a screen. Without one, the game runs and draws all the same, unseen and silent.</summary>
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
        // Read after the events, so that listeners to a resize find the new size here.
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
        // Only after the sleep: some drivers keep the processor busy while they wait, and most of the wait is over by now.
        Device.CatchUp();
        // A sleep ends a little late. The next one is shorter for it, which keeps the pace without a processor that spins.
        lastFrame = Math.Max(due, Stopwatch.GetTimestamp() - Stopwatch.Frequency / 5000);
    }

    public void SetTextInput(bool on) => OnFirstThread(() =>
    {
        if (on) SDL_StartTextInput(window);
        else SDL_StopTextInput(window);
    }, wait: false);

    public void PlaceTextInput(Rect caret)
    {
        // The picture's area counts, too: resizing the window can move it while the caret stays in place within the picture.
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
        // Whatever the text says, only the browser gets it, never a program or a file.
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || address.Scheme is not ("https" or "http" or "mailto")) return false;
        var opened = false;
        OnFirstThread(() => opened = SDL_OpenURL(address.AbsoluteUri));
        return opened;
    }

    public bool OpenFolder(string path)
    {
        if (!Directory.Exists(path)) return false;
        path += Path.DirectorySeparatorChar;
        // Windows reads an address in its old code page, where "é" is something else, but takes a path as it is.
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

    /// <summary>Above the windows of other programs.</summary>
    public void BringForward() => OnFirstThread(() => BringForward(window));

    internal static void BringForward(SDL_Window* window)
    {
        // Only if minimised: restoring a maximised window would shrink it.
        if ((SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0) SDL_RestoreWindow(window);
        SDL_SyncWindow(window); // only then is it known where it came back
        BringIntoSight(window);
        SDL_RaiseWindow(window);
    }

    /// <summary>
    /// Centres the window if hardly any of it can be seen: when a screen is unplugged, some window managers leave its windows where they
    /// were, or a mere strip of them at another's edge.
    /// </summary>
    static void BringIntoSight(SDL_Window* window)
    {
        SDL_Rect place, screen, seen;
        SDL_GetWindowPosition(window, &place.x, &place.y);
        SDL_GetWindowSize(window, &place.w, &place.h);
        SDL_GetDisplayUsableBounds(SDL_GetDisplayForWindow(window), &screen); // of the nearest
        SDL_GetRectIntersection(&place, &screen, &seen);
        if (seen.w < place.w / 4 || seen.h < place.h / 4) Centre(window);
    }

    /// <summary>In the middle of its screen, but with the whole title bar.</summary>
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

    /// <summary>Runs the call on the thread that opened the window: the window system answers no other.</summary>
    void OnFirstThread(Action call) => OnFirstThread(call, wait: true);

    /// <param name="wait">
    /// Whether to wait for the call's end. Only if its result is needed: the thread may be busy for as long as the player drags the
    /// window's edge.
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
        // Waits until the timer's callback has ended, since that uses the display connection.
        desktopWatch?.DisposeAsync().AsTask().Wait();
        events.Dispose();
        SDL_GL_DestroyContext(context);
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }
}
