using System.Globalization;

namespace Kestrine.Game.Delivery;

/// <summary>Checks the shipped files against the list of their lengths and checksums, which the baker writes.</summary>
public static class ShippedFiles
{
    const string ListFile = "baked/files";
    const int PathStart = 22;

    /// <summary>Returns a description of the first missing or damaged file, or null.</summary>
    public static string? FindFault()
    {
        var folder = Assets.ContentFolder;
        if (Assets.ReadFile(ListFile) is not { } list)
            return File.Exists(Path.Combine(folder, ListFile)) ? Unreadable(Path.Combine(folder, ListFile))
                : Lost($"There is no content of the game in {folder}.");

        foreach (var line in System.Text.Encoding.UTF8.GetString(list).Split('\n', StringSplitOptions.RemoveEmptyEntries))
        {
            // Each line has a length, a checksum and a path: 000000012345 1a2b3c4d templates/controls/panel.xml
            if (line.Length <= PathStart || !long.TryParse(line.AsSpan(0, 12), CultureInfo.InvariantCulture, out var length))
                return Lost($"{Path.Combine(folder, ListFile)} is damaged.");

            FileInfo file = new(Path.Combine(folder, line[PathStart..]));
            if (!file.Exists) return Lost($"{file.FullName} is missing.");
            if (Length(file) != length) return Lost($"{file.FullName} is damaged.");
            if (!IsNeeded(file)) continue;
            if (Assets.ReadFile(line[PathStart..]) is not { } bytes) return Unreadable(file.FullName);
            if (Checksum(bytes) != line[13..21]) return Lost($"{file.FullName} is damaged.");
        }

        return null;
    }

    static string Lost(string fault) => $"{fault}\nInstall the game again: you keep all that you have won.";

    static string Unreadable(string file) =>
        $"{file} can't be read.\nPerhaps another program uses it, such as a virus scanner. Start the game again in a minute.";

    /// <summary>Returns a file's length. For a symbolic link, that is the length of the file to which the link points.</summary>
    static long Length(FileInfo file) =>
        file.LinkTarget is null ? file.Length : (file.ResolveLinkTarget(returnFinalTarget: true) as FileInfo)?.Length ?? -1;

    // Only files that the game can't do without: databases, screens, shaders and fonts. Reading all files would take too long.
    static bool IsNeeded(FileInfo file) => file.Extension is ".bytes" or ".xml" or ".glsl" or ".ttf";

    static string Checksum(byte[] bytes) => Crc32.Compute(bytes).ToString("x8", CultureInfo.InvariantCulture);
}
