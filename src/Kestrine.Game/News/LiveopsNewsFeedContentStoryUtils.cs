using System.Globalization;

namespace Kestrine.Game.News;

/// <summary>A marked section of a story's text: a plain link, a button or a video.</summary>
public sealed record TagItemData(string tagName, string tagContents, int tagStartIndex, int tagEndIndex)
{
    public string urlLink { get; init; } = "";
    public string urlText { get; init; } = "";
    public bool isButton { get; init; }
    public bool isVideo { get; init; }
    public Dictionary<string, string> parameters { get; init; } = [];
}

/// <summary>Converts stories that consist of one text into stories with separate texts, buttons and videos.</summary>
public sealed class LiveopsNewsFeedContentStoryUtils(FeatureFlags featureFlags)
{
    const string ButtonMark = "[button]", VideoMark = "[video?", VideoMarkEnd = "]";
    const string LinkStart = "<style=\"Link\">", LinkEnd = "</style>";

    public NewsFeedStory ConvertNewsfeedStoryToContentStoryIfNecessary(NewsFeedStory story)
    {
        if (story is not MultiImageTextStory old || !featureFlags.ConvertNewsfeedsToContentStories) return story;
        var root = story.Root;
        return new ContentStory(root)
        {
            id = old.id, startTime = old.startTime, endTime = old.endTime, order = old.order, popup = old.popup, title = old.title,
            image = old.image,
            requirements = old.requirements, status = old.status,
            titleContent = [new StreamableImageNewsFeedStoryContent(root) { image = old.image }],
            bodyContent = [new StreamableImageNewsFeedStoryContent(root) { image = old.secondaryImage ?? old.image },
                .. ConvertTextIntoStoryContent(old.content, root)],
        };
    }

    public static List<BaseNewsFeedStoryContent> ConvertTextIntoStoryContent(string text, TesselRoot root)
    {
        List<BaseNewsFeedStoryContent> parts = [];
        var cursor = 0;
        foreach (var tag in FindTags(text, "link", LinkStart, LinkEnd).Where(static tag => tag.isButton || tag.isVideo))
        {
            AddText(TrimLastBlankLine(text[cursor..tag.tagStartIndex]));
            if (CreatePart(tag, root) is { } part) parts.Add(part);
            cursor = SkipBlankLine(text, tag.tagEndIndex);
        }
        if (cursor < text.Length || parts.Count == 0) AddText(text[cursor..]);
        return parts;

        void AddText(string section) => parts.Add(new TextNewsFeedStoryContent(root) { text = section });
    }

    static BaseNewsFeedStoryContent? CreatePart(TagItemData tag, TesselRoot root)
    {
        if (tag.urlLink == "") return null;
        if (tag.isButton) return new URLButtonStoryContent(root) { buttonText = tag.urlText, url = tag.urlLink };
        return TryGetNumber("width", out var width) && TryGetNumber("height", out var height)
            ? new StreamableVideoNewsFeedStoryContent(root) { url = tag.urlLink, width = width, height = height } : null;

        bool TryGetNumber(string name, out int number) =>
            int.TryParse(tag.parameters.GetValueOrDefault(name), NumberStyles.Integer, CultureInfo.InvariantCulture, out number);
    }

    // Removes the blank line beside a button. A button gets a line of its own anyway, so a blank line would leave a gap.

    static string TrimLastBlankLine(string text) =>
        text.LastIndexOf('\n') is >= 0 and var line && text.AsSpan(line).Trim().IsEmpty ? text[..line] : text;

    static int SkipBlankLine(string text, int from) =>
        text.IndexOf('\n', from) is >= 0 and var line && text.AsSpan(from, line - from).Trim().IsEmpty ? line + 1 : from;

    public static List<TagItemData> FindTags(string text, string tagName, string startTag, string endTag)
    {
        List<TagItemData> tags = [];
        if (string.IsNullOrEmpty(text) || tagName == "" || startTag == "" || endTag == "") return tags;
        for (var from = 0; GetTagItemData(text, tagName, startTag, endTag, from) is { } tag; from = tag.tagEndIndex) tags.Add(tag);
        return tags;
    }

    /// <summary>Returns the first tag from the start position on, or null.</summary>
    public static TagItemData? GetTagItemData(string text, string tagName, string startTag, string endTag, int startPosition)
    {
        var start = text.IndexOf(startTag, startPosition, StringComparison.Ordinal);
        var end = start < 0 ? -1 : text.IndexOf(endTag, start + startTag.Length, StringComparison.Ordinal);
        if (end < 0) return null;
        var contents = text[(start + startTag.Length)..end];
        TagItemData tag = new(tagName, contents, start, end + endTag.Length);
        return tagName == "link" ? ReadLink(tag) : tag;
    }

    /// <summary>Reads a link, such as &lt;link="https://…"&gt;[button]Read on&lt;/link&gt;.</summary>
    static TagItemData ReadLink(TagItemData tag)
    {
        if (Between(tag.tagContents, "<link=\"", "\">", 0, out var linkEnd) is not { } link
            || Between(tag.tagContents, "\">", "</link>", linkEnd, out _) is not { Length: > 0 } linkText)
            return tag;

        if (linkText.StartsWith(ButtonMark, StringComparison.Ordinal))
            return tag with { urlLink = link, urlText = linkText[ButtonMark.Length..], isButton = true };

        var trimmed = linkText.Trim();
        if (!trimmed.StartsWith(VideoMark, StringComparison.Ordinal) || !trimmed.EndsWith(VideoMarkEnd, StringComparison.Ordinal))
            return tag with { urlLink = link, urlText = linkText };

        Dictionary<string, string> parameters = [];
        foreach (var entry in trimmed[VideoMark.Length..^VideoMarkEnd.Length].Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            var pieces = entry.Split('=');
            parameters[pieces[0]] = pieces.Length > 1 ? pieces[1] : "";
        }
        return tag with { urlLink = link, urlText = linkText, isVideo = true, parameters = parameters };
    }

    static string? Between(string text, string start, string end, int from, out int endIndex)
    {
        endIndex = -1;
        var begin = text.IndexOf(start, from, StringComparison.Ordinal);
        if (begin < 0) return null;
        endIndex = text.IndexOf(end, begin + start.Length, StringComparison.Ordinal);
        return endIndex < 0 ? null : text[(begin + start.Length)..endIndex];
    }
}
