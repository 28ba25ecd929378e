using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Vantor.Templates;

/// <summary>Finds classes by the short names that templates use, in all loaded assemblies that use the engine.</summary>
static class TypeNames
{
    static readonly Lock Gate = new();
    static readonly HashSet<Assembly> Seen = [];
    static readonly Dictionary<string, List<(Module Module, int Token)>> Declared = [];
    /// <summary>The classes that were looked up so far.</summary>
    static readonly Dictionary<string, List<Type>> ByName = [];
    /// <summary>The results of searches. Failures are cached, too, since there are thousands of elements with the same names.</summary>
    static readonly Dictionary<(string Name, Type Required), Type?> Found = [];
    static volatile bool hasNewAssemblies = true;

    static TypeNames() => AppDomain.CurrentDomain.AssemblyLoad += static (_, _) => hasNewAssemblies = true;

    /// <summary>
    /// Adds the names of an assembly's classes. Loading the thousands of classes themselves would take 40 ms of CPU time at the start.
    /// </summary>
    internal static unsafe void Add(Assembly assembly)
    {
        lock (Gate)
        {
            if (!Seen.Add(assembly) || !assembly.TryGetRawMetadata(out var start, out var length)) return;
            ByName.Clear();
            Found.Clear();
            MetadataReader reader = new(start, length);
            foreach (var handle in reader.TypeDefinitions)
            {
                var name = reader.GetString(reader.GetTypeDefinition(handle).Name);
                if (name.Contains('<')) continue;
                if (!Declared.TryGetValue(name, out var types)) Declared[name] = types = [];
                types.Add((assembly.ManifestModule, MetadataTokens.GetToken(handle)));
            }
        }
    }

    /// <summary>
    /// Returns the class with this name that can be used as <paramref name="required"/>, or null. If several classes share a short name,
    /// each is only found by its full name.
    /// </summary>
    internal static Type? Find(string name, Type required)
    {
        lock (Gate)
        {
            if (Found.TryGetValue((name, required), out var known) && (known is not null || !hasNewAssemblies)) return known;
            return Found[(name, required)] = Search(name, required) ?? (AddLoaded() ? Search(name, required) : null);
        }
    }

    static Type? Search(string name, Type required)
    {
        var dot = name.LastIndexOf('.');
        var found = Named(name[(dot + 1)..]).FindAll(t => IsUsable(t) && (dot < 0 || t.FullName == name));
        for (var type = required; found.Count == 0 && type is not null; type = type.BaseType)
        {
            if (type.GetCustomAttribute<ShortNameAttribute>() is { } around)
                found = [.. Named(around.Prefix + name + around.Suffix).Where(IsUsable)];
        }
        if (found.Count > 1)
            throw new FormatException($"\"{name}\" could be {string.Join(" or ", found.Select(t => t.FullName))}: write its full name.");
        return found.FirstOrDefault();

        bool IsUsable(Type type) => !type.IsAbstract && required.IsAssignableFrom(type);
    }

    /// <summary>Returns the abstract component class with this name, or null.</summary>
    internal static Type? FindFamily(string name)
    {
        lock (Gate)
        {
            if (Named(name).Count == 0) AddLoaded();
            return Named(name).Find(static type => type.IsAbstract && type.IsSubclassOf(typeof(Component)));
        }
    }

    static List<Type> Named(string name)
    {
        if (ByName.TryGetValue(name, out var known)) return known;
        var types = (Declared.GetValueOrDefault(name) ?? []).ConvertAll(static type => type.Module.ResolveType(type.Token));
        types.RemoveAll(static type => type.IsGenericTypeDefinition || type.IsInterface || type.IsEnum);
        return ByName[name] = types;
    }

    /// <summary>Adds all loaded assemblies that use the engine. False if none was loaded since the last call.</summary>
    static bool AddLoaded()
    {
        if (!hasNewAssemblies) return false;
        hasNewAssemblies = false;
        var engine = typeof(TypeNames).Assembly;
        Add(engine);
        foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies())
        {
            if (assembly.IsDynamic || Seen.Contains(assembly)) continue;
            if (assembly.GetReferencedAssemblies().Any(r => r.Name == engine.GetName().Name)) Add(assembly);
        }
        return true;
    }
}
