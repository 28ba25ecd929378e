using Kestrine.Game.News;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.News;

/// <summary>A story. Whoever has opened it has read it.</summary>
public sealed class LiveopsNewsFeedDialog : UIDialog
{
    [Inject] readonly LiveopsNewsController newsController = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;

    [Authored] LiveOpsNewsFeedElement? newsFeedElement = null;
    [Authored] UIButton[] closeButtons = [];
    [Authored] ScrollView? scrollRect = null;
    [Authored] ContentStoryNewsFeedSectionsElement? sections = null;

    [Inject]
    void Listen() => AddExits(closeButtons);

    public void Setup(INewsFeedStoryInfo story)
    {
        if (story.IsNew) newsController.SetNewsFeedStorySeen(story);
        mainMenuController.RefreshRoostering();
        if (newsFeedElement) newsFeedElement.Setup(story, close: TryClose);
        if (sections) sections.Setup(story, isTitleContent: false, TryClose, newsFeedElement ? newsFeedElement.ShownImage : null);
        if (scrollRect) scrollRect.NormalizedPosition = Vector2.UnitY;
    }

    /// <summary>Its pictures and films needn't wait for the next one.</summary>
    protected override void OnTransitionOutComplete()
    {
        if (newsFeedElement) newsFeedElement.CleanupUI();
        if (sections) sections.CleanupUI();
        base.OnTransitionOutComplete();
    }
}
