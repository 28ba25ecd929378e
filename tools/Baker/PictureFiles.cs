using Vantor.Graphics;

namespace Kestrine.Baker;

/// <summary>Reads vector art beforehand, which the game would need a third of a second for as it starts.</summary>
public static class PictureFiles
{
    public static void Write(ContentSet content, string folder)
    {
        foreach (var old in Directory.EnumerateFiles(folder, "*.vector", SearchOption.AllDirectories)) File.Delete(old);
        foreach (var file in Directory.EnumerateFiles(content.Folder, "*.svg", SearchOption.AllDirectories))
        {
            using var art = VectorArt.Read(File.ReadAllBytes(file));
            if (art == null)
            {
                content.Add(new(file, 1, 1, "This holds no picture"));
                continue;
            }
            var target = Path.Combine(folder, Path.ChangeExtension(Path.GetRelativePath(content.Folder, file), ".vector"));
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.WriteAllBytes(target, art.Bake());
        }
    }
}
