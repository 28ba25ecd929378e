/*
 * Parses template texts and keeps the results by id until the engine resets. Find returns a kept
 * source, or reads the file and passes it to Add, which parses anew and replaces any entry with
 * that id.
 */
using System.Collections.Concurrent;
using System.Text;
using System.Xml;
using System.Xml.Linq;

namespace Vantor.Templates;

/// <summary>The parsed text of a template. Each of its elements keeps its position in the file from which it comes.</summary>
sealed record TemplateSource(string Id, XElement Root)
{
    static readonly ConcurrentDictionary<string, TemplateSource> Known = new();

    static TemplateSource() => Engine.Resetting += Known.Clear;

    internal static string FileOf(string id) => $"templates/{id}.xml";

    internal static TemplateSource Add(string id, string xml)
    {
        try
        {
            // UTF8.GetString keeps a byte order mark, which the reader would reject as text before
            // the root.
            using var reader = XmlReader.Create(new StringReader(xml.TrimStart('\uFEFF')));
            var document = XDocument.Load(reader, LoadOptions.SetLineInfo);
            // Mistake takes the file name from this annotation, so it must be set before the
            // checks below can throw.
            document.AddAnnotation(FileOf(id));
            var root = document.Root!;
            if (root.Name.LocalName != "Template") throw Mistake(root, "a template starts with <Template>.");
            if (root.Attribute("id") is { } written && written.Value != id)
                throw Mistake(written, $"the id must be \"{id}\", as the file's path says.");
            // Reached only after the checks, so a faulty text leaves an earlier entry in place.
            return Known[id] = new(id, root);
        }
        catch (XmlException e) { throw new TemplateException(FileOf(id), e.LineNumber, e.Message); }
    }

    internal static TemplateSource? Find(string id)
    {
        if (Known.TryGetValue(id, out var source)) return source;
        return Assets.ReadFile(FileOf(id)) is { } bytes ? Add(id, Encoding.UTF8.GetString(bytes)) : null;
    }

    internal static TemplateException Mistake(XObject at, string message) =>
        new(at.Document!.Annotation<string>()!, ((IXmlLineInfo)at).LineNumber, message);
}
