using Kestrine.Game.News;
using Kestrine.Screens.DeepLinks;

namespace Kestrine.Screens.News;

/// <summary>Shows sections of a story, one below the other: those of its title, or those of its body.</summary>
public sealed class ContentStoryNewsFeedSectionsElement : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] Template? bodyTextPrefab = null, streamableImageSectionPrefab = null, videoPrefab = null, actionButtonPrefab = null;
    /// <summary>Buttons for web links and for presents. If null, the buttons look like those that lead to other screens.</summary>
    [Authored] Template? urlButtonPrefab = null, deeplinkButtonPrefab = null;
    /// <summary>The title of a story with a single text, shown between its pictures and that text.</summary>
    [Authored] Template? headerPrefab = null;
    [Authored] bool showHeaderText = false;

    readonly List<LiveopsNewsFeedSectionElement> elements = [];

    /// <param name="close">Closes the dialog, for a section that leads to another screen.</param>
    /// <param name="shownAbove">The picture that the story's card already shows, which isn't repeated.</param>
    public void Setup(INewsFeedStoryInfo story, bool isTitleContent, Action close, StreamableImage? shownAbove)
    {
        CleanupUI();
        var contents = isTitleContent ? story.Story.GetTitleContent() : story.Story.GetBodyContent();
        Object.Active = contents.Count > 0;
        foreach (var content in contents)
        {
            if (showHeaderText && story.Story is MultiImageTextStory && content is TextNewsFeedStoryContent)
                Add(headerPrefab, new TextNewsFeedStoryContent { text = story.HeaderText }, close);
            Add(FindPrefab(content, shownAbove), content, close);
        }
    }

    void Add(Template? prefab, BaseNewsFeedStoryContent content, Action close)
    {
        if (!prefab) return;
        var element = vantorFactory.InstantiateFromPrefab<LiveopsNewsFeedSectionElement>(prefab.Original, Object)!;
        element.SetupForContent(content, close);
        elements.Add(element);
    }

    public void CleanupUI()
    {
        foreach (var element in elements)
            if (element) element.Object.Destroy();
        elements.Clear();
    }

    /// <summary>Returns null for content that this game can't show, or that is already shown above the title.</summary>
    Template? FindPrefab(BaseNewsFeedStoryContent content, StreamableImage? shownAbove) => content switch
    {
        TextNewsFeedStoryContent => bodyTextPrefab,
        StreamableImageNewsFeedStoryContent { image: { } image } when image.id != shownAbove?.id => streamableImageSectionPrefab,
        StreamableVideoNewsFeedStoryContent => videoPrefab,
        URLButtonStoryContent { url: var url } when RewardLinks.IsDeeplinkUrl(url) && deeplinkButtonPrefab => deeplinkButtonPrefab,
        URLButtonStoryContent { url: var url } when !TamberURLHandler.IsActionUrl(url) && urlButtonPrefab => urlButtonPrefab,
        URLButtonStoryContent => actionButtonPrefab,
        ActionButtonNewsFeedStoryContent { action: var action }
            when LiveopsNewsFeedSectionElement_ActionButton.IsValidAction(action) => actionButtonPrefab,
        _ => null,
    };
}
