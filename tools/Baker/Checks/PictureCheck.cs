using System.Xml.Linq;

namespace Kestrine.Baker.Checks;

/// <summary>Finds pictures that are missing or would be distorted. The game ships them all, since there is no server to send one.</summary>
sealed class PictureCheck : ContentCheck
{
    const string Svg = "http://www.w3.org/2000/svg";

    public override void Run(ContentSet content)
    {
        var drawings = Directory.EnumerateFiles(content.Folder, "*.svg", SearchOption.AllDirectories).Order(StringComparer.Ordinal)
            .ToDictionary(file => Path.GetRelativePath(content.Folder, file).Replace('\\', '/'), file => AuthoredXml.Load(content, file));

        // The game can only read drawings whose root element is an svg element.
        foreach (var drawing in drawings.Values)
            if (drawing is { Name: not { LocalName: "svg", NamespaceName: "" or Svg } })
                content.Add(Finding.At(drawing, $"This holds no picture: it must begin with <svg xmlns=\"{Svg}\""));

        var shipped = content.Get<AssetsConfig>().assets.Select(asset => asset.id).ToHashSet();
        foreach (var picture in content.Records.OfType<StreamableImage>())
            if (!shipped.Contains(picture.id) && !content.IsUnread(picture, nameof(picture.id)))
                content.Error(picture, $"There is no picture \"{picture.id}\": it should be art/{picture.id}.svg, or .webp"
                    + Typos.Suggest(picture.id, shipped));
            else if (picture is { width: > 0, height: > 0 }
                && ReadSize(drawings.GetValueOrDefault($"art/{picture.id}.svg")) is var (width, height)
                && (width != picture.width || height != picture.height))
                content.Error(
                    picture, $"{picture.id} would be distorted: it is {width} x {height}, and not {picture.width} x {picture.height}");
    }

    /// <summary>Returns the size of an SVG drawing. Null if the file contains no drawing, or doesn't state the size.</summary>
    static (int Width, int Height)? ReadSize(XElement? drawing) =>
        int.TryParse(drawing?.Attribute("width")?.Value, out var width) && int.TryParse(drawing?.Attribute("height")?.Value, out var height)
            ? (width, height) : null;
}
