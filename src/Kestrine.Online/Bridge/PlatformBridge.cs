using System.Collections.Concurrent;

namespace Kestrine.Online.Bridge;

/// <summary>
/// A class of a platform's library, one of its objects, or a listener that the game hands to it. Whatever it is, its methods are called by
/// their names. A library calls listeners on any thread.
/// </summary>
public interface IPlatformObject
{
    /// <exception cref="MissingMethodException">It has no method of that name.</exception>
    object? Call(string method, params object?[] arguments);
}

/// <summary>
/// The classes that a platform offers, by their full names. A desktop has only those that were added, so callers must cope with a missing
/// class.
/// </summary>
public static class PlatformBridge
{
    /// <summary>
    /// Calls a method of the scene object with that name, as libraries do that have no listener. Can be called on any thread; ignored if
    /// there is no such object.
    /// </summary>
    public static void Send(string sceneObject, string method, string argument) => MainThread.Post(() =>
    {
        if (SceneObject.FindInScenes(sceneObject) is { } found) found.Get<IPlatformObject>()?.Call(method, argument);
    });

    /// <summary>The name by which a class's constructor is called.</summary>
    public const string New = "new";

    static readonly ConcurrentDictionary<string, IPlatformObject> classes = [];

    /// <summary>Android's own object for the game, which many of its services ask for.</summary>
    public static IPlatformObject? CurrentActivity => FindClass("com.vantor.player.VantorPlayer").Call<IPlatformObject>("currentActivity");

    public static IPlatformObject? FindClass(string name) => classes.GetValueOrDefault(name);

    /// <summary>Offers a class until the result is disposed of.</summary>
    /// <exception cref="ArgumentException">There is one of that name.</exception>
    public static IDisposable Add(string name, IPlatformObject platformClass)
    {
        if (!classes.TryAdd(name, platformClass)) throw new ArgumentException("There is a class already called " + name);
        return new Offer(new(name, platformClass));
    }

    /// <summary>For tests: removes classes that were never disposed of, because a test's constructor failed.</summary>
    public static void Clear() => classes.Clear();

    /// <summary>Null where there is no such class.</summary>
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
