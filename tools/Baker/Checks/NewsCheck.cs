using System.Text.RegularExpressions;
using Kestrine.Model.News;

namespace Kestrine.Baker.Checks;

/// <summary>Checks news stories. They name everything by plain text, so nothing else would notice a misspelt name.</summary>
sealed partial class NewsCheck : ContentCheck
{
    public override void Run(ContentSet content)
    {
        foreach (var story in content.Get<NewsFeed>().NewsFeedStories)
        {
            if (story.endTime <= story.startTime)
                content.Error(story, $"{content.NameOf(story)} never shows: its endTime must lie after its startTime");
            if (story.status == NewsFeedStoryStatus.Draft)
                content.Warn(story, $"{content.NameOf(story)} is a draft: players see it when its status is Live");
            CheckText(content, story, story.title);

            if (story is not ContentStory parts) continue;
            foreach (var id in parts.requirements.Where(
                id => !content.Game.NewsFeedConfig.LiveOpsRequirements.Any(allowed => allowed.requirement_id == id)))
                content.Error(story, $"Everybody would see {content.NameOf(story)}:"
                    + $" \"{id}\" isn't among the LiveOpsRequirements of NewsFeedConfig.xml");
            foreach (var part in parts.titleContent.Concat(parts.bodyContent))
                CheckPart(content, part);
        }
    }

    static void CheckPart(ContentSet content, BaseNewsFeedStoryContent part)
    {
        switch (part)
        {
            case TextNewsFeedStoryContent words: CheckText(content, part, words.text); break;
            case URLButtonStoryContent link: CheckText(content, part, link.buttonText); break;
            case ActionButtonNewsFeedStoryContent button:
                CheckText(content, part, button.buttonText);
                if (!Enum.GetNames<NewsfeedActionButtonAction>().Contains(button.action)
                    && !content.IsUnread(button, nameof(button.action)))
                    content.Error(part, $"No button leads to \"{button.action}\","
                        + $" only to {string.Join(", ", Enum.GetNames<NewsfeedActionButtonAction>())}");
                break;
        }
    }

    /// <summary>Checks that a text's id exists. A story may also contain the text itself.</summary>
    static void CheckText(ContentSet content, ProtoItem place, string text)
    {
        if (TextId().IsMatch(text) && content.Texts.GetTranslationById(text) is null)
            content.Error(place, $"There is no text \"{text}\": players would read just that");
    }

    [GeneratedRegex("^[a-z0-9]+(-[a-z0-9]+)+$")] private static partial Regex TextId();
}
