using System.Text;

namespace Vantor.Templates;

/// <summary>
/// A tree of objects that is written as text under content/templates/, and can be copied into a scene. The README in that folder describes
/// the format.
/// </summary>
public sealed class Template : Asset
{
    static Template() =>
        Assets.RegisterOnMain<Template>(static (id, bytes) => Build(id, Encoding.UTF8.GetString(bytes)), "templates", ".xml");

    internal Template(string id, SceneObject original)
    {
        Name = id;
        Original = original;
        Copying.AddTemplate(original);
    }

    /// <summary>
    /// Creates a copy, whose fields are already set and validated. First, <paramref name="prepare"/> is called, usually for dependency
    /// injection. Then the copy gets its parent, and OnCreated and OnEnabled of its components are called.
    /// </summary>
    public SceneObject Instantiate(SceneObject? parent = null, Action<SceneObject>? prepare = null) =>
        Original.Instantiate(parent, keepWorldPlacement: false, prepare);

    /// <summary>Returns a component on the template's root, to read its authored fields. The template itself is never active.</summary>
    public T? Get<T>() where T : class => Original.Get<T>();

    /// <summary>The original tree, which is never active. It must be copied, not changed.</summary>
    public SceneObject Original { get; }

    /// <summary>
    /// Reads a template from text. Exceptions contain the file and line of a mistake. Other templates can then nest and extend this one.
    /// </summary>
    public static Template Parse(string id, string xml)
    {
        if (AssetReuse.IsOn && Assets.Has<Template>(id)) AssetReuse.TellChanged();
        return Build(id, xml);
    }

    /// <summary>
    /// Loads a template that the game requires. If it contains a mistake, this throws an exception, where other loads return null.
    /// </summary>
    public static Template Need(string id) => Assets.Load<Template>(id) is { } template && template ? template
        : throw FindMistake(id) ?? new TemplateException(TemplateSource.FileOf(id), 1, "there is no such file.");

    /// <summary>
    /// Returns the mistake that keeps an existing template from being loaded. Null if the template has no mistake, or doesn't exist.
    /// </summary>
    public static TemplateException? FindMistake(string id)
    {
        try
        {
            if (TemplateSource.Find(id) is { } source) new TemplateBuilder().Build(source);
            else if (Assets.Has<Template>(id))
                return new(TemplateSource.FileOf(id), 1, "it can't be read. Perhaps another program uses it, such as a virus scanner.");
            return null;
        }
        catch (TemplateException mistake) { return mistake; }
    }

    static Template Build(string id, string xml) => new(id, new TemplateBuilder().Build(TemplateSource.Add(id, xml)));
}

/// <summary>A mistake in a template's text.</summary>
public sealed class TemplateException(string file, int line, string message) : Exception($"{file}({line}): {message}")
{
    public string File => file;
    public int Line => line;
}
