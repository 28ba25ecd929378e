using Kestrine.Game.News;
using Kestrine.Screens.DeepLinks;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.News;

/// <summary>A story. Whoever has opened it has read it.</summary>
public sealed class LiveopsNewsFeedDialog : UIDialog
{
    [Inject] readonly LiveopsNewsController newsController = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;

    [Authored] LiveOpsNewsFeedElement newsFeedElement = null!;
    [Authored] UIButton[] closeButtons = [];
    [Authored] ScrollView scrollRect = null!;
    [Authored] SceneObject sections = null!;
    [Authored] Template bodyTextPrefab = null!, streamableImageSectionPrefab = null!, videoSectionPrefab = null!,
        actionButtonPrefab = null!;
    /// <summary>Links to the web, and to presents, can look different from the ways within the game.</summary>
    [Authored] Template? urlButtonPrefab = null, deeplinkButtonPrefab = null;

    [Inject]
    void Listen() => AddExits(closeButtons);

    public void Setup(INewsFeedStoryInfo story)
    {
        if (story.IsNew) newsController.SetNewsFeedStorySeen(story);
        mainMenuController.RefreshRoostering();
        newsFeedElement.Setup(story);
        Clear();
        foreach (var content in story.Story.GetBodyContent())
            if (FindPrefab(content, story) is { } prefab)
                vantorFactory.InstantiateFromPrefab<LiveopsNewsFeedSectionElement>(prefab.Original, sections)!.SetupForContent(
                    content, TryClose);
        scrollRect.NormalizedPosition = Vector2.UnitY;
    }

    void Clear()
    {
        foreach (var section in sections.Children.ToList()) section.Destroy();
    }

    /// <summary>Its pictures and films needn't wait for the next one.</summary>
    protected override void OnTransitionOutComplete()
    {
        newsFeedElement.CleanupUI();
        Clear();
        base.OnTransitionOutComplete();
    }

    /// <summary>Null for what this game can't show, or shows above the title already.</summary>
    Template? FindPrefab(BaseNewsFeedStoryContent content, INewsFeedStoryInfo story) => content switch
    {
        TextNewsFeedStoryContent => bodyTextPrefab,
        StreamableImageNewsFeedStoryContent { image: { } image } when image.id != story.FeedImage?.id => streamableImageSectionPrefab,
        StreamableVideoNewsFeedStoryContent => videoSectionPrefab,
        URLButtonStoryContent { url: var url } when RewardLinks.GetRewardId(url) != null && deeplinkButtonPrefab => deeplinkButtonPrefab,
        URLButtonStoryContent { url: var url } when !LiveopsNewsFeedSectionElement_ActionButton.IsActionUrl(url) && urlButtonPrefab =>
            urlButtonPrefab,
        URLButtonStoryContent => actionButtonPrefab,
        ActionButtonNewsFeedStoryContent { action: var action }
            when LiveopsNewsFeedSectionElement_ActionButton.IsValidAction(action) => actionButtonPrefab,
        _ => null,
    };
}
