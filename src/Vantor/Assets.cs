using System.Collections.Concurrent;
using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Text;
using Vantor.Graphics;
using Vantor.Templates;
using Vantor.Text;

namespace Vantor;

/// <summary>Loaded content that several objects can share: a texture, a font, a template or a text, for example.</summary>
public abstract class Asset : EngineObject
{
    /// <summary>Whether the asset stays in memory when it is no longer used. False for large assets.</summary>
    internal virtual bool StaysLoaded => true;
}

public sealed class TextAsset(string name, byte[] bytes) : Asset
{
    static TextAsset() => Assets.Register<TextAsset>(static (id, bytes) => new(id, bytes), "texts", ".txt", ".json", ".bytes", ".xml");

    public override string Name { get; set; } = name;
    public byte[] Bytes => bytes;
    public string Text => Encoding.UTF8.GetString(bytes);
}

/// <summary>
/// Provides content files in addition to the shipped ones, such as those of a download. Their paths are like those of shipped files. Called
/// on any thread.
/// </summary>
public interface IAssetFiles
{
    bool Has(string path);
    byte[]? Read(string path);
}

/// <summary>
/// Loads the game's content by id: the path without its extension, below the folder of its type ("ui/panel", "dialogs/info_popup"). A load
/// that finds nothing logs a warning and returns null.
/// </summary>
/// <remarks>A static constructor here would keep all generic methods from being compiled ahead of time.</remarks>
public static class Assets
{
    static readonly ConcurrentDictionary<Type, Kind> Kinds = new();
    /// <summary>The loaded assets, or weak references to them.</summary>
    static readonly ConcurrentDictionary<Key, object> Known = new();
    static readonly ConcurrentDictionary<Type, Func<string, Asset?>> Loaders = new();
    /// <summary>
    /// Assets that are loaded in the background before they are needed. A thread that needs one earlier waits for it, or loads it itself.
    /// </summary>
    static readonly ConcurrentDictionary<Key, Lazy<Asset?>> Prepared = new();
    /// <summary>
    /// Assets whose asynchronous load hasn't called back yet. Further requests wait for that callback, even if the file has been read:
    /// otherwise, chance would decide whether they wait.
    /// </summary>
    static readonly ConcurrentDictionary<Key, bool> UnderWay = new();
    /// <summary>
    /// Callbacks of finished loads. Those of the same frame run in the order of the requests, whichever file was read first.
    /// </summary>
    static readonly PriorityQueue<Action, int> Arriving = new();
    /// <summary>
    /// The added files, which are searched before the shipped ones, beginning with those that were added last. The array is replaced by
    /// each change, since other threads read it.
    /// </summary>
    static IAssetFiles[] added = [];
    static int asked, askedBeforeFrame;
    static string? contentFolder;
    /// <summary>
    /// Whether another program has locked a file for longer than the game waits. That program may have locked all files, so the game no
    /// longer waits for any.
    /// </summary>
    static bool areKept;
    /// <summary>The number of the engine's current run. Results of loads that began in an earlier run are ignored.</summary>
    static int run;

    /// <summary>The maximum time per frame in which callbacks of finished loads may run on the main thread.</summary>
    public static int MillisecondsPerFrame { get; set; } = 4;

    public static T? Load<T>(string id) where T : Asset
    {
        Key key = new(typeof(T), id);
        var asset = FindKnown<T>(id) is { } known ? known
            : Prepared.TryRemove(key, out var prepared) ? (T?)prepared.Value
            : LoadNow<T>(id);
        AssetReuse.AddPart(key, asset);
        return asset;
    }

    /// <summary>Loads an asset on another thread shortly before it is needed, and keeps it until then.</summary>
    internal static void Prepare<T>(string id) where T : Asset
    {
        if (FindKnown<T>(id) is not null) return;
        Lazy<Asset?> load = new(() => LoadNow<T>(id));
        if (Prepared.TryAdd(new(typeof(T), id), load)) Task.Run(() => load.Value);
    }

    internal static void ForgetPrepared() => Prepared.Clear();

    static T? LoadNow<T>(string id) where T : Asset
    {
        var kind = KindOf<T>();
        if (Locate(kind, id) is not { } path) return Missing<T>(id);
        return LoadFile<T>(kind, id, path, run);
    }

    /// <summary>
    /// Loads an asset in the background. The callback runs at once if the asset is already loaded, otherwise on the main thread in a later
    /// frame.
    /// </summary>
    public static AssetLoad<T> LoadAsync<T>(string id, Action<T?>? done = null) where T : Asset
    {
        var load = new AssetLoad<T>();
        Key key = new(typeof(T), id);
        if (!UnderWay.ContainsKey(key) && FindKnown<T>(id) is { } known)
        {
            load.Finish(known, done);
            return load;
        }
        var kind = KindOf<T>();
        var run = Assets.run;
        var number = Interlocked.Increment(ref asked);
        var job = Background.Begin();
        UnderWay[key] = true;
        Task.Run(() =>
        {
            string? path = null;
            byte[]? bytes = null;
            T? asset = null;
            try
            {
                path = Locate(kind, id);
                if (path is not null && kind.OnMain) bytes = ReadFile(path);
                else if (path is not null) asset = LoadFile<T>(kind, id, path, run);
            }
            finally
            {
                lock (Arriving)
                {
                    if (run == Assets.run) Arriving.Enqueue(Arrive, number);
                    // The job must end inside the lock. Otherwise, the main thread could already run the callback while the job still
                    // counts as running, which stops the time of tests.
                    job.End();
                }
            }

            void Arrive()
            {
                UnderWay.TryRemove(key, out _);
                if (path is null) Missing<T>(id);
                else if (kind.OnMain) asset = Decode<T>(kind, id, bytes, run);
                load.Finish(asset, done);
            }
        });
        return load;
    }

    public static bool Has<T>(string id) where T : Asset => FindKnown<T>(id) is not null || Locate(KindOf<T>(), id) is not null;

    /// <summary>
    /// Registers how assets of a type are created: from files with these extensions, in a folder of content/. Types register themselves in
    /// their static constructors. Decoding may happen on another thread, so it must not use the scene or the graphics device.
    /// </summary>
    public static void Register<T>(Func<string, byte[], T> decode, string folder, params string[] endings) where T : Asset =>
        Kinds[typeof(T)] = new(decode, folder, endings, false);

    /// <summary>Registers a type whose assets can only be created on the main thread.</summary>
    public static void RegisterOnMain<T>(Func<string, byte[], T> decode, string folder, params string[] endings) where T : Asset =>
        Kinds[typeof(T)] = new(decode, folder, endings, true);

    /// <summary>
    /// Registers a type with large files. They are read as streams, since whole files in memory would leave gaps in the managed heap.
    /// </summary>
    public static void RegisterStreamed<T>(Func<Stream, T> decode, string folder, params string[] endings) where T : Asset =>
        Kinds[typeof(T)] = new(decode, folder, endings, false);

    /// <summary>Loads an asset for a template's member, whose type is known only at run time.</summary>
    internal static Asset? Load(Type type, string id) => Loaders.GetOrAdd(type, MakeLoader)(id);

    static Func<string, Asset?> MakeLoader(Type type) =>
        typeof(Assets).GetMethod(nameof(Load), 1, [typeof(string)])!.MakeGenericMethod(type).CreateDelegate<Func<string, Asset?>>();

    /// <summary>Makes an asset that was created at run time available under an id.</summary>
    public static void Provide<T>(string id, T asset) where T : Asset => Provide(new Key(typeof(T), id), asset);

    internal static void Provide(Key key, Asset asset) => Known[key] = asset.StaysLoaded ? asset : new WeakReference<Asset>(asset);

    /// <summary>Removes an asset from the cache, so that the next load reads its file again. Objects that use the asset keep it.</summary>
    public static void Forget<T>(string id) where T : Asset => Known.TryRemove(new(typeof(T), id), out _);

    internal static bool HasAdded => added.Length > 0;

    /// <summary>Adds files that are searched before all others.</summary>
    public static void Add(IAssetFiles files)
    {
        added = [files, .. added];
        ForgetAllIn(files);
    }

    /// <summary>Removes added files. Assets that were loaded from them can still be used.</summary>
    public static void Remove(IAssetFiles files)
    {
        Assets.added = [.. Assets.added.Where(added => added != files)];
        ForgetAllIn(files);
    }

    static void ForgetAllIn(IAssetFiles files)
    {
        foreach (var asset in Known.Keys)
            if (Kinds.TryGetValue(asset.Type, out var kind) && PathsOf(kind, asset.Id).Any(files.Has)) Known.TryRemove(asset, out _);
    }

    /// <summary>The folder of shipped content. It is beside the program, or in a folder above the program's.</summary>
    public static string ContentFolder
    {
        get => contentFolder ??= FindContent();
        set
        {
            contentFolder = value;
            AssetReuse.Clear();
        }
    }

    /// <summary>Returns the bytes of a shipped or added file by its path under content/. Null if there is none.</summary>
    public static byte[]? ReadFile(string path)
    {
        if (!IsInside(path)) return null;
        if (ReadAdded(path) is { } bytes) return bytes;
        try { return File.Exists(Path.Combine(ContentFolder, path)) ? Open(path, File.ReadAllBytes) : null; }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Warning($"{path} can't be read: {e.Message}");
            return null;
        }
    }

    static byte[]? ReadAdded(string path)
    {
        foreach (var files in added)
            if (files.Read(path) is { } bytes) return bytes;
        return null;
    }

    /// <summary>Returns the content of an asset's file. Null if there is none.</summary>
    internal static byte[]? ReadFileOf<T>(string id) where T : Asset => Locate(KindOf<T>(), id) is { } path ? ReadFile(path) : null;

    // Ids may come from a server, and must not lead out of the content folder.
    static bool IsInside(string path) => path.Length > 0 && !Path.IsPathRooted(path) && !path.Split('/', '\\').Contains("..");

    static string FindContent()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder is not null; folder = folder.Parent)
        {
            var content = Path.Combine(folder.FullName, "content");
            if (Directory.Exists(content)) return content;
        }
        return Path.Combine(AppContext.BaseDirectory, "content");
    }

    static Kind KindOf<T>()
    {
        if (Kinds.TryGetValue(typeof(T), out var kind)) return kind;
        RuntimeHelpers.RunClassConstructor(typeof(T).TypeHandle);
        return Kinds.TryGetValue(typeof(T), out kind) ? kind
            : throw new InvalidOperationException($"Nothing is registered that loads a {typeof(T).Name}.");
    }

    static string? Locate(Kind kind, string id)
    {
        if (!IsInside(id)) return null;
        // An added file replaces the shipped one, even if the shipped one is baked or has another extension.
        foreach (var files in added)
            if (PathsOf(kind, id).FirstOrDefault(files.Has) is { } found) return found;
        return PathsOf(kind, id).FirstOrDefault(static path => File.Exists(Path.Combine(ContentFolder, path)));
    }

    /// <summary>
    /// Returns the possible paths of an asset's file, baked ones first. The id can also be a whole path below content/, for files of
    /// different types that belong together, like those of a song. Extensions in capitals, as cameras write them, come last: some file
    /// systems distinguish them.
    /// </summary>
    static IEnumerable<string> PathsOf(Kind kind, string id)
    {
        foreach (var inCapitals in (bool[])[false, true])
            foreach (var start in (string[])[$"baked/{kind.Folder}/", "baked/", kind.Folder + "/", ""])
                foreach (var ending in kind.Endings)
                    yield return start + id + (inCapitals ? ending.ToUpperInvariant() : ending);
    }

    static T? FindKnown<T>(string id) where T : Asset => (T?)FindKnown(new(typeof(T), id));

    internal static Asset? FindKnown(Key key)
    {
        if (!Known.TryGetValue(key, out var known)) return null;
        Asset? asset;
        if (known is WeakReference<Asset> weak) weak.TryGetTarget(out asset);
        else asset = (Asset)known;
        return asset ? asset : null;
    }

    static T? Missing<T>(string id) where T : Asset
    {
        EngineLog.Warning($"There is no {typeof(T).Name} \"{id}\".");
        return null;
    }

    static T? LoadFile<T>(Kind kind, string id, string path, int run) where T : Asset
    {
        if (kind.Decode is not Func<Stream, T> decode) return Decode<T>(kind, id, ReadFile(path), run);
        return Make(id, run, () =>
        {
            using var file = OpenFile(path);
            return decode(file);
        });
    }

    static Stream OpenFile(string path) =>
        ReadAdded(path) is { } bytes ? new MemoryStream(bytes) : Open(path, File.OpenRead);

    /// <summary>Opens a shipped file, and waits if a virus scanner has locked it, as happens with files that were just unpacked.</summary>
    static T Open<T>(string path, Func<string, T> open)
    {
        var file = Path.Combine(ContentFolder, path);
        if (areKept) return open(file);
        try { return BusyFiles.Use(file, open); }
        catch (IOException e) when (BusyFiles.IsTaken(e))
        {
            areKept = true;
            throw;
        }
    }

    static T? Decode<T>(Kind kind, string id, byte[]? bytes, int run) where T : Asset =>
        bytes is null ? Missing<T>(id) : Make(id, run, () => ((Func<string, byte[], T>)kind.Decode)(id, bytes));

    static T? Make<T>(string id, int run, Func<T> decode) where T : Asset
    {
        try
        {
            var asset = AssetReuse.Make(id, decode);
            if (asset.Name.Length == 0) asset.Name = id;

            lock (Arriving)
            {
                // Two threads may have loaded the asset at the same time: all users get the first one.
                if (FindKnown<T>(id) is { } first) return first;
                if (run == Assets.run) Provide(id, asset);
            }
            return asset;
        }
        catch (Exception e)
        {
            EngineLog.Warning($"The {typeof(T).Name} \"{id}\" can't be used: {e.Message}");
            return null;
        }
    }

    /// <summary>
    /// Called when a frame begins. Loads that are requested from now on call back in a later frame, even if they finish during this one:
    /// otherwise, chance would decide in which frame they call back.
    /// </summary>
    internal static void BeginFrame() => askedBeforeFrame = asked;

    /// <summary>Runs the callbacks of finished loads, until <see cref="MillisecondsPerFrame"/> have passed.</summary>
    internal static void Update()
    {
        var start = Stopwatch.GetTimestamp();
        do
        {
            Action arrival;
            lock (Arriving)
            {
                if (!Arriving.TryPeek(out arrival!, out var number) || number > askedBeforeFrame) return;
                Arriving.Dequeue();
            }
            try { arrival(); }
            catch (Exception e) { EngineLog.Exception(e, "After a load"); }
        }
        while (Stopwatch.GetElapsedTime(start).TotalMilliseconds < MillisecondsPerFrame);
    }

    /// <summary>
    /// Whether assets of this type can be kept for the engine's next run: they never change, and the graphics device already holds their
    /// data.
    /// </summary>
    internal static bool IsArt(Type type) => type == typeof(Sprite) || type == typeof(Font) || type == typeof(Shader);

    internal static bool HasArrivals
    {
        get { lock (Arriving) return Arriving.Count > 0; }
    }

    internal static void Reset(bool keepArt)
    {
        lock (Arriving)
        {
            Arriving.Clear();
            run++;
        }

        if (keepArt)
        {
            foreach (var asset in Known.Keys)
                if (!IsArt(asset.Type)) Known.TryRemove(asset, out _);
        }
        else
        {
            Known.Clear();
            SpriteAtlas.Forget();
            GlyphAtlas.Forget();
        }

        Prepared.Clear();
        UnderWay.Clear();
        MillisecondsPerFrame = 4;
        added = [];
    }

    internal readonly record struct Key(Type Type, string Id);

    sealed record Kind(Delegate Decode, string Folder, string[] Endings, bool OnMain);
}

/// <summary>A running load. A routine can yield it to wait for its end.</summary>
public sealed class AssetLoad<T> : IWait where T : Asset
{
    public bool IsDone { get; private set; }
    public T? Result { get; private set; }
    public float Progress => IsDone ? 1 : 0;

    internal void Finish(T? asset, Action<T?>? done)
    {
        Result = asset;
        IsDone = true;
        done?.Invoke(asset);
    }
}
