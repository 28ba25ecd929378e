using System.Globalization;

namespace Kestrine.Game.Delivery;

/// <summary>The list of what the game reads, with lengths, which the baker writes.</summary>
public static class ShippedFiles
{
    /// <summary>What is wrong with the files that came with the game, or null.</summary>
    public static string? FindFault()
    {
        var folder = Assets.ContentFolder;
        if (Assets.ReadFile("baked/files") is not { } list) return $"There is no content of the game in {folder}.";
        foreach (var line in System.Text.Encoding.UTF8.GetString(list).Split('\n', StringSplitOptions.RemoveEmptyEntries))
        {
            // 000000012345 templates/controls/panel.xml
            FileInfo file = new(Path.Combine(folder, line[13..]));
            if (!file.Exists) return $"{file.FullName} is missing.";
            if (file.Length != long.Parse(line[..12], CultureInfo.InvariantCulture)) return $"{file.FullName} is damaged.";
        }
        return null;
    }
}
