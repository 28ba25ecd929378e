using System.Collections.Concurrent;
using System.Xml.Linq;
using Vantor.Graphics;
using Vantor.Text;

namespace Vantor.Templates;

/// <summary>
/// Reads templates and the pictures in them on other threads, before somebody asks for them: whoever then does finds them ready.
/// </summary>
public static class ReadAhead
{
    /// <summary>A class of its own, since the process's first thread calls <see cref="Begin()"/> and shouldn't wait for this.</summary>
    static class Templates
    {
        public static readonly ConcurrentDictionary<string, bool> Seen = new();

        static Templates() => Engine.Resetting += Seen.Clear;
    }

    /// <summary>
    /// Before the engine starts: what every first frame needs, whatever it shows. On a thread of its own, since whoever first asks for a shared one
    /// waits until there are such.
    /// </summary>
    public static void Begin() => Task.Factory.StartNew(static () =>
    {
        FirstText.Rehearse();
        Assets.Prepare<Shader>("plain");
        Assets.Prepare<Shader>("text");
    }, TaskCreationOptions.LongRunning);

    public static void Begin(string template)
    {
        if (!Engine.IsRunning) Begin();
        Task.Run(() => Read(template));
    }

    /// <summary>What nobody has asked for by now takes memory.</summary>
    public static void End()
    {
        Templates.Seen.Clear();
        Assets.ForgetPrepared();
    }

    /// <summary>What is found out about a class is remembered.</summary>
    static void LookUp(string element)
    {
        try
        {
            if (TypeNames.Find(element, typeof(Component)) is { } type) AuthoredType.Of(type);
        }
        catch (FormatException) { } // as above
    }

    static void Read(string id)
    {
        if (!Templates.Seen.TryAdd(id, true)) return;
        // A mistake in it is told to whoever loads it.
        XElement? root = null;
        try { root = TemplateSource.Find(id)?.Root; }
        catch (TemplateException) { }
        if (root is null) return;
        foreach (var element in root.DescendantsAndSelf())
        {
            LookUp(element.Name.LocalName);
            foreach (var attribute in element.Attributes())
            {
                var (name, value) = (attribute.Name.LocalName, attribute.Value);
                if (name is "template" or "extends") Read(value);
                else if (value.StartsWith('@') && name.EndsWith("sprite", StringComparison.OrdinalIgnoreCase))
                {
                    if (Engine.IsRunning) Assets.Prepare<Sprite>(value[1..]);
                    // Before there is a window, nobody knows how large to draw it. But what reads it is there by then.
                    else if (Assets.ReadFileOf<Sprite>(value[1..]) is { } file) VectorArt.Read(file)?.Dispose();
                }
            }
        }
    }
}
