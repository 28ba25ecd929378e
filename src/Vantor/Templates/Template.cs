using System.Text;

namespace Vantor.Templates;

/// <summary>
/// A tree of objects authored as text under content/templates/, ready to be copied into a scene. Its README describes the format.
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
    /// Makes a copy, whose fields are set and validated already. Order:
    /// the copy is dormant while <paramref name="prepare"/> (injection) runs, then gets its parent, and comes alive: created callbacks,
    /// then enabled.
    /// </summary>
    public SceneObject Instantiate(SceneObject? parent = null, Action<SceneObject>? prepare = null) =>
        Original.Instantiate(parent, keepWorldPlacement: false, prepare);

    /// <summary>A component on the template's own root, to read its authored fields; the template itself is never active.</summary>
    public T? Get<T>() where T : class => Original.Get<T>();

    /// <summary>The dormant original. Copy it; don't change it.</summary>
    public SceneObject Original { get; }

    /// <summary>Reads a template from text; mistakes name file and line. Others can nest and extend it from then on.</summary>
    public static Template Parse(string id, string xml)
    {
        if (AssetReuse.IsOn && Assets.Has<Template>(id)) AssetReuse.TellChanged();
        return Build(id, xml);
    }

    /// <summary>Loads a template that the game can't do without. Throws its mistake, where other loads return null.</summary>
    public static Template Need(string id) => Assets.Load<Template>(id) is { } template && template ? template
        : throw FindMistake(id) ?? new TemplateException(TemplateSource.FileOf(id), 1, "there is no such file.");

    /// <summary>Returns why an existing template can't be used. Null if it can, or if there is none.</summary>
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
