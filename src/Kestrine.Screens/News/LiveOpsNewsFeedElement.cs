using Kestrine.Game.News;
using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Countdowns;

namespace Kestrine.Screens.News;

/// <summary>A story's picture, its title and its age. Small in the list, large above the story itself.</summary>
public sealed class LiveOpsNewsFeedElement : UIElement
{
    [Authored] StreamableImageUI? headerStreamableImage = null;
    [Authored] TamberText? titleLabel = null;
    /// <summary>Shows the beginning of the story's text.</summary>
    [Authored] TamberText? beginning = null;
    /// <summary>
    /// Shows the sections of the story's title. Leaves out a picture that <see cref="headerStreamableImage"/> already shows.
    /// </summary>
    [Authored] ContentStoryNewsFeedSectionsElement? titleSections = null;
    [Authored] TimeSinceElement? appearDate = null;
    [Authored] SceneObject? newMarker = null;
    /// <summary>Has the states "IsNew" and "HasAppearDate".</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] UIButton[] clickButtons = [];

    Action<LiveOpsNewsFeedElement>? onClick;

    public INewsFeedStoryInfo Story { get; private set; } = null!;
    /// <summary>The picture that this element shows. Null if its template has no place for one.</summary>
    public StreamableImage? ShownImage => headerStreamableImage ? Story.FeedImage : null;

    [Inject]
    void Listen() => clickButtons.TryAddListener(() => onClick?.Invoke(this));

    /// <param name="close">Closes the dialog that contains this element, for a section that leads to another screen.</param>
    public void Setup(INewsFeedStoryInfo story, Action<LiveOpsNewsFeedElement>? onClick = null, Action? close = null)
    {
        Story = story;
        this.onClick = onClick;
        if (headerStreamableImage) headerStreamableImage.Load(story.FeedImage);
        if (titleLabel) titleLabel.SetStoryText(story.HeaderText);
        if (beginning) beginning.SetTaggedStoryText(story.Story.GetBeginning());
        if (titleSections) titleSections.Setup(story, isTitleContent: true, () => close?.Invoke(), ShownImage);
        if (appearDate) appearDate.Setup(story.TimeAdded);
        RefreshIsNew();
    }

    public void CleanupUI()
    {
        if (headerStreamableImage) headerStreamableImage.Cleanup();
        if (titleSections) titleSections.CleanupUI();
    }

    public void RefreshIsNew()
    {
        if (newMarker) newMarker.Active = Story.IsNew;
        if (state)
        {
            state["IsNew"] = Story.IsNew;
            state["HasAppearDate"] = appearDate;
        }
    }
}

static class StoryTexts
{
    /// <summary>Shows a text of a story. Stories that come with the game use translation ids, others contain the text itself.</summary>
    public static void SetStoryText(this TamberText label, string text)
    {
        if (Lang.Config.GetTranslationById(text) is { } translation) label.SetLoc(translation);
        else label.SetLocalisedText(text);
    }

    /// <summary>Shows a text of a story whose tags are written in square brackets.</summary>
    public static void SetTaggedStoryText(this TamberText label, string text) =>
        label.SetStoryText(text.Replace('[', '<').Replace(']', '>'));
}
