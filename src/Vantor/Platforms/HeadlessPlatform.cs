using System.Diagnostics;
using Vantor.Graphics;

namespace Vantor.Platforms;

/// <summary>
/// A platform without a window, display or sound device, for tests, tools and bots. Each instance has a data folder of its own.
/// </summary>
public sealed class HeadlessPlatform : IPlatform, IDeviceFacts, IDisposable
{
    readonly List<PlatformEvent> events = [];
    readonly long start = Stopwatch.GetTimestamp();
    AspectRange shape = AspectRange.Any;
    (int Width, int Height) window;
    string? folder;

    public HeadlessPlatform(int width = 720, int height = 1280, IGraphicsDevice? graphics = null, string? dataFolder = null)
    {
        window = (width, height);
        Size = window;
        Graphics = graphics ?? new NullDevice();
        folder = dataFolder;
        OwnsFolder = dataFolder is null;
    }

    bool OwnsFolder { get; }

    public IGraphicsDevice Graphics { get; }
    public bool IsBlind => Graphics is NullDevice;
    public IDeviceFacts Facts => this;
    public (int Width, int Height) Size { get; private set; }
    public float RoomBeside => (window.Width - Size.Width) / 2f / Size.Width;
    public float RefreshRate => 0;
    public double Clock => Stopwatch.GetElapsedTime(start).TotalSeconds;
    public string ClipboardText { get; set; } = "";
    public float BatteryLevel { get; set; }
    public string DataFolder => folder ??= Directory.CreateTempSubdirectory("kestrine-").FullName;

    public bool IsTextInputOn { get; private set; }
    public Rect TextInputPlace { get; private set; }
    public bool HasQuit { get; private set; }
    public bool KeepsScreenAwake { get; private set; }
    public List<string> OpenedAddresses { get; } = [];
    /// <summary>
    /// The letters of another keyboard, for <see cref="FindLetter"/>. Each dictionary key is the letter at the same position on an English
    /// keyboard.
    /// </summary>
    public Dictionary<Key, Key> Letters { get; } = [];
    /// <summary>The notifications. There are none, unless a test provides them.</summary>
    public Task<INotices?> Notices { get; init; } = Task.FromResult<INotices?>(null);
    public bool MayBeMinimised { get; set; }

    /// <summary>Sends an event as a device would. A time of 0 means now.</summary>
    public void Send(PlatformEvent e)
    {
        lock (events) events.Add(e);
    }

    public void Resize(int width, int height)
    {
        window = (width, height);
        Size = shape.FitInto(width, height);
        Send(new(PlatformEventKind.Resized, 0));
    }

    public void TakeEvents(List<PlatformEvent> into)
    {
        lock (events)
        {
            into.AddRange(events);
            events.Clear();
        }
    }

    public void LimitAspect(AspectRange? shape)
    {
        this.shape = shape ?? AspectRange.Any;
        Resize(window.Width, window.Height);
    }

    public void Present() { }
    public void SetTextInput(bool on) => IsTextInputOn = on;
    public void PlaceTextInput(Rect caret) => TextInputPlace = caret;
    public Key FindLetter(Key english) => Letters.GetValueOrDefault(english, english);
    public void KeepScreenAwake(bool on) => KeepsScreenAwake = on;
    public void Minimise() => Send(new(PlatformEventKind.Minimised, 0));
    public void Quit() => HasQuit = true;

    public bool OpenAddress(string url)
    {
        OpenedAddresses.Add(url);
        return true;
    }

    /// <summary>Deletes the data folder, unless it was given by the caller.</summary>
    public void Dispose()
    {
        if (OwnsFolder && folder is not null) Remove(folder);
        folder = null;
    }

    /// <summary>
    /// Deletes a folder. Retries, since a report that is still being written can add a file while the folder is being emptied.
    /// </summary>
    public static void Remove(string folder)
    {
        for (var tries = 1; ; tries++)
        {
            try
            {
                Directory.Delete(folder, recursive: true);
                return;
            }
            catch (IOException) when (tries < 20) { Thread.Sleep(50); }
        }
    }

    string IDeviceFacts.Model => "headless";
    string IDeviceFacts.OperatingSystem => Environment.OSVersion.VersionString;
    string IDeviceFacts.GraphicsName => "";
    bool IDeviceFacts.DrawsByProcessor => true;
    int IDeviceFacts.MemoryMegabytes => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);
    int IDeviceFacts.GraphicsMemoryMegabytes => 0;
    string IDeviceFacts.Locale => "en-GB";
    bool IDeviceFacts.HasNetwork => true;
}
