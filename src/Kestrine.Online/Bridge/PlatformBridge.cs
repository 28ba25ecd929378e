using System.Collections.Concurrent;

namespace Kestrine.Online.Bridge;

/// <summary>
/// A class of a platform's library, an object of such a class, or a listener that the game passes to the library. All methods are called by
/// their names. Libraries call listeners on any thread.
/// </summary>
public interface IPlatformObject
{
    /// <exception cref="MissingMethodException">The object has no method of that name.</exception>
    object? Call(string method, params object?[] arguments);
}

/// <summary>
/// The classes that a platform offers, by their full names. A desktop has only those that were added, so callers must cope with a missing
/// class.
/// </summary>
public static class PlatformBridge
{
    /// <summary>
    /// Calls a method of the scene object with the given name. Libraries that accept no listener report to the game in this way. Can be
    /// called on any thread; ignored if there is no such object.
    /// </summary>
    public static void Send(string sceneObject, string method, string argument) => MainThread.Post(() =>
    {
        if (SceneObject.FindInScenes(sceneObject) is { } found) found.Get<IPlatformObject>()?.Call(method, argument);
    });

    /// <summary>The name by which a class's constructor is called.</summary>
    public const string New = "new";

    static readonly ConcurrentDictionary<string, IPlatformObject> classes = [];

    /// <summary>Android's own object for the game. Many Android libraries need it as an argument.</summary>
    public static IPlatformObject? CurrentActivity => FindClass("com.vantor.player.VantorPlayer").Call<IPlatformObject>("currentActivity");

    public static IPlatformObject? FindClass(string name) => classes.GetValueOrDefault(name);

    /// <summary>Adds a class. Disposing of the result removes it.</summary>
    /// <exception cref="ArgumentException">There is already a class with that name.</exception>
    public static IDisposable Add(string name, IPlatformObject platformClass)
    {
        if (!classes.TryAdd(name, platformClass)) throw new ArgumentException("There is a class already called " + name);
        return new Offer(new(name, platformClass));
    }

    /// <summary>For tests: removes all classes. A test whose constructor fails doesn't remove its own.</summary>
    public static void Clear() => classes.Clear();

    /// <summary>Creates an object of the class. Returns null if there is no such class.</summary>
    public static IPlatformObject? Create(string className, params object?[] arguments) =>
        FindClass(className)?.Call(New, arguments) as IPlatformObject;

    /// <summary>Calls a method. Returns the type's default if the target is null or its answer has another type.</summary>
    public static T? Call<T>(this IPlatformObject? target, string method, params object?[] arguments) =>
        target?.Call(method, arguments) is T answer ? answer : default;

    sealed class Offer(KeyValuePair<string, IPlatformObject> offered) : IDisposable
    {
        public void Dispose() => classes.TryRemove(offered);
    }
}

/// <summary>Handles calls with a function. Used as a listener for a library, or as a class in tests.</summary>
public sealed class PlatformListener(Func<string, object?[], object?> call) : IPlatformObject
{
    public object? Call(string method, params object?[] arguments) => call(method, arguments);
}
