using System.Globalization;

namespace Kestrine.Game.Delivery;

/// <summary>The list of what the game reads, with lengths and checksums, which the baker writes.</summary>
public static class ShippedFiles
{
    const int PathStart = 22;

    /// <summary>What is wrong with the files that came with the game, or null.</summary>
    public static string? FindFault()
    {
        var folder = Assets.ContentFolder;
        if (Assets.ReadFile("baked/files") is not { } list) return $"There is no content of the game in {folder}.";
        foreach (var line in System.Text.Encoding.UTF8.GetString(list).Split('\n', StringSplitOptions.RemoveEmptyEntries))
        {
            // 000000012345 1a2b3c4d templates/controls/panel.xml
            if (line.Length <= PathStart || !long.TryParse(line.AsSpan(0, 12), CultureInfo.InvariantCulture, out var length))
                return $"{Path.Combine(folder, "baked/files")} is damaged.";
            FileInfo file = new(Path.Combine(folder, line[PathStart..]));
            if (!file.Exists) return $"{file.FullName} is missing.";
            if (Length(file) != length || IsNeeded(file) && Checksum(file) != line[13..21])
                return $"{file.FullName} is damaged.";
        }
        return null;
    }

    /// <summary>A link's own length is that of its text.</summary>
    static long Length(FileInfo file) =>
        file.LinkTarget is null ? file.Length : (file.ResolveLinkTarget(returnFinalTarget: true) as FileInfo)?.Length ?? -1;

    // Without a picture the game goes on; without a database or a screen it has nothing to go on with. All files would take too long.
    static bool IsNeeded(FileInfo file) => file.Extension is ".bytes" or ".xml";

    static string Checksum(FileInfo file) => Crc32.Compute(File.ReadAllBytes(file.FullName)).ToString("x8", CultureInfo.InvariantCulture);
}
