using Vantor.Graphics;

namespace Kestrine.Baker;

/// <summary>Parses vector graphics in advance. The game would need a third of a second for this at its start.</summary>
public static class PictureFiles
{
    public static void Write(ContentSet content, string folder)
    {
        var gone = Directory.EnumerateFiles(folder, "*.vector", SearchOption.AllDirectories).ToHashSet();
        foreach (var file in Directory.EnumerateFiles(content.Folder, "*.svg", SearchOption.AllDirectories))
        {
            using var art = VectorArt.Read(File.ReadAllBytes(file));
            if (art == null)
            {
                content.Add(new(file, 1, 1, "This holds no picture"));
                continue;
            }
            var target = Path.Combine(folder, Path.ChangeExtension(Path.GetRelativePath(content.Folder, file), ".vector"));
            BakedFile.Write(target, art.Bake());
            gone.Remove(target);
        }
        foreach (var old in gone) File.Delete(old);
    }
}
