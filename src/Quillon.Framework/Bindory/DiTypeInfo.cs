using System.Collections.Concurrent;
using System.Reflection;

namespace Quillon.Framework.Bindory;

/// <summary>Those members of a type that a container injects. Cached for each type.</summary>
sealed class DiTypeInfo
{
    const BindingFlags Declared = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    static readonly ConcurrentDictionary<Type, DiTypeInfo> cache = new();

    readonly Type type;
    Parameters? constructor;

    /// <summary>The members of the most derived class come first.</summary>
    public readonly (FieldInfo Field, InjectAttribute Attribute)[] Fields;
    public readonly (PropertyInfo Property, InjectAttribute Attribute)[] Properties;
    /// <summary>Methods of base classes come first, so that they have run before those of derived classes.</summary>
    public readonly Parameters[] Methods;

    DiTypeInfo(Type type)
    {
        this.type = type;
        var parent = type.BaseType == null ? null : Get(type.BaseType);
        // Fields, properties or methods are listed only if some of them are marked, since reflection keeps memory for every member that it
        // lists.
        var marked = MarkedMembers.Of(type);
        Fields = [.. Marked(marked.HasFlag(MemberTypes.Field) ? type.GetFields(Declared) : []), .. parent?.Fields ?? []];
        Properties = [.. Marked(marked.HasFlag(MemberTypes.Property) ? type.GetProperties(Declared) : []), .. parent?.Properties ?? []];

        // Overrides are left out, since they are called through the method that they override.
        var inherited = parent?.Methods ?? [];
        MethodInfo[] own = [.. Marked(marked.HasFlag(MemberTypes.Method) ? type.GetMethods(Declared) : []).Select(entry => entry.Item1)
            .Where(method => !inherited.Any(known => ((MethodInfo)known.Method).GetBaseDefinition() == method.GetBaseDefinition()))];
        if (own.Length > 1)
            throw new BindingFailureException("Multiple methods with [Inject] attribute found @ " + type.FullName);
        Methods = [.. inherited, .. own.Select(method => new Parameters(method))];
    }

    public static DiTypeInfo Get(Type type) => cache.GetOrAdd(type, static missing => new DiTypeInfo(missing));

    public Parameters Constructor => constructor ??= new Parameters(ChooseConstructor());

    ConstructorInfo ChooseConstructor()
    {
        var all = type.GetConstructors(Declared);
        if (all.Length == 1) return all[0];
        ConstructorInfo[] marked = [.. Marked(all).Select(entry => entry.Item1)];
        if (marked.Length > 1)
            throw new BindingFailureException("Multiple constructors has [Inject] attribute for " + type.FullName);
        return marked.FirstOrDefault()
            ?? all.FirstOrDefault(candidate => candidate.IsPublic && candidate.GetParameters().Length == 0)
            ?? throw new BindingFailureException("No injectable constructors found for " + type.FullName);
    }

    static IEnumerable<(T, InjectAttribute)> Marked<T>(T[] members) where T : MemberInfo =>
        from member in members
        let attribute = member.GetCustomAttribute<InjectAttribute>(inherit: false)
        where attribute != null
        select (member, attribute);

    /// <summary>A method or constructor whose arguments the container provides.</summary>
    internal sealed class Parameters(MethodBase method)
    {
        readonly (Type Type, InjectAttribute? Attribute)[] parameters =
            [.. method.GetParameters().Select(p => (p.ParameterType, p.GetCustomAttribute<InjectAttribute>()))];

        public MethodBase Method => method;

        public object?[] Resolve(DiContainer container)
        {
            var arguments = parameters.Length == 0 ? [] : new object?[parameters.Length];
            for (var i = 0; i < arguments.Length; i++)
            {
                (var type, var attribute) = parameters[i];
                arguments[i] = DiTypeInjector.Resolve(container, type, attribute, method);
            }
            return arguments;
        }
    }
}
