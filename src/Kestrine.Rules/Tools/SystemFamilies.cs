/*
 * Registries that record system types in the order of their binding and register them with the
 * container in the same call. Two of them also resolve the recorded types later and keep the
 * instances until another type is bound. If the bindings are null, a type is only recorded, so
 * resolving it depends on the container knowing it already.
 */
namespace Kestrine.Rules.Tools;

/// <summary>Systems of one kind, in the order of their binding.</summary>
public sealed class SystemsInstaller<T> where T : class
{
    T[] createdSystems = [];

    public List<Type> SystemTypes { get; } = [];

    public void BindAsSystem<TSystem>(IMorvicDiBindings? bindings) where TSystem : class, T
    {
        SystemTypes.Add(typeof(TSystem));
        bindings?.Bind<TSystem>();
        createdSystems = [];
    }

    public T[] GetSystems(IMorvicDiContainer container)
    {
        // An empty array means "not resolved yet". Once filled, it is returned without consulting
        // the container that the caller passes.
        if (createdSystems.Length == 0) createdSystems = [.. SystemTypes.Select(type => (T)container.Resolve(type))];
        return createdSystems;
    }
}

/// <summary>Systems of one kind, each of which handles certain types of payload.</summary>
public sealed class MappedSystemsInstaller<TPayload, TSystems> where TPayload : class where TSystems : class
{
    readonly List<(Type Payload, Type System)> mappings = [];
    readonly List<Type> systemTypes = [];
    List<TSystems> createdSystems = [];

    public void BindSystem<TMapped, TSystem>(IMorvicDiBindings? bindings) where TMapped : TPayload where TSystem : class, TSystems
    {
        // The error doesn't end the method: the mapping and the binding below still run, so one
        // system can serve several payload types.
        if (systemTypes.Contains(typeof(TSystem)))
            Logger.ErrorCh(
                "Debug", ErrorCodes.TryingToRegisterSubSystemTwice, "Trying to register a subSystem twice, type: ", typeof(TSystem));
        else
            systemTypes.Add(typeof(TSystem));
        // The first system for a payload type wins. A later one is still bound, but gets no
        // mapping for that type.
        if (!mappings.Exists(mapping => mapping.Payload == typeof(TMapped))) mappings.Add((typeof(TMapped), typeof(TSystem)));
        bindings?.Bind<TSystem>();
        createdSystems = [];
    }

    public TSystems? GetSystem<TMapped>(IMorvicDiContainer container) where TMapped : TPayload => GetSystem(typeof(TMapped), container);

    public TSystems? GetSystem(Type mappingType, IMorvicDiContainer container)
    {
        // Only the exact type matches, not a base type. Without a match, Find returns a default
        // tuple, whose System is null.
        var system = mappings.Find(mapping => mapping.Payload == mappingType).System;
        return system == null ? null : (TSystems)container.Resolve(system);
    }

    public IReadOnlyList<TSystems> GetSystems(IMorvicDiContainer container)
    {
        // A system mapped to two payload types appears once, at the place of its first mapping.
        if (createdSystems.Count == 0)
            createdSystems = [.. mappings.Select(mapping => mapping.System).Distinct().Select(type => (TSystems)container.Resolve(type))];
        return createdSystems;
    }
}

/// <summary>The parts of the profile that have records of their own. A session start creates missing records in this order.</summary>
public sealed class SubProfilesInstaller
{
    public List<Type> SubTypes { get; } = [];

    public void Bind<T>(IMorvicDiBindings? bindings) where T : class, IBaseSubProfile
    {
        SubTypes.Add(typeof(T));
        bindings?.Bind<T>();
    }
}
