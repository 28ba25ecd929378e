namespace Kestrine.Baker;

/// <summary>
/// Reads the texts for players. texts/en.txt has an "id = text" on each line, and each language has a file of its own. "\n" breaks a line,
/// "[name]" stands for a value, and lines that start with # are remarks.
/// </summary>
public static class TextFiles
{
    public static void Read(ContentSet content, RecordReader reader)
    {
        var folder = Path.Combine(content.Folder, "texts");
        if (!Directory.Exists(folder)) return;

        var texts = new SortedDictionary<string, List<LangStrings>>(StringComparer.Ordinal);
        foreach (var file in Directory.EnumerateFiles(folder, "*.txt").Order(StringComparer.Ordinal))
        {
            var language = Path.GetFileNameWithoutExtension(file);
            var number = 0;
            foreach (var line in File.ReadLines(file))
            {
                number++;
                if (string.IsNullOrWhiteSpace(line) || line.StartsWith('#')) continue;

                var id = line.Split('=')[0].Trim();
                var equals = line.IndexOf('=');
                var text = "";
                if (equals > 0)
                    text = line[(equals + 1)..].Trim().Replace("\\n", "\n");
                if (id == "" || text == "")
                    content.Add(new(file, number, 1, "This should be an id, an equals sign and a text"));
                else if (!texts.TryGetValue(id, out var strings))
                    texts[id] = [new(content.Root) { key = language, value = text }];
                else if (strings.Any(known => known.key == language))
                    content.Add(new(file, number, 1, $"\"{id}\" is there twice"));
                else
                    strings.Add(new(content.Root) { key = language, value = text });
            }
        }

        foreach (var id in texts.Keys)
            reader.AddRow(typeof(Translation), id, id);
        content.Texts.translations = [.. texts.Select(
            text => new Translation(content.Root) { id = text.Key, translations = [.. text.Value] })];
    }
}
