using Kestrine.Game.News;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.News;

/// <summary>Shows a story. The story counts as read as soon as the dialog opens.</summary>
public sealed class LiveopsNewsFeedDialog : UIDialog
{
    [Inject] readonly LiveopsNewsController newsController = null!;
    [Inject] readonly MainMenuController mainMenuController = null!;

    [Authored] LiveOpsNewsFeedElement? newsFeedElement = null;
    [Authored] UIButton[] closeButtons = [];
    [Authored] ScrollView? scrollRect = null;
    [Authored] ContentStoryNewsFeedSectionsElement? sections = null;
    /// <summary>The dialog's sheet, which is lower than in the template if the story is short.</summary>
    [Authored] UIRect? sheet = null;

    float maxHeight;

    [Inject]
    void Listen()
    {
        AddExits(closeButtons);
        if (sheet) maxHeight = sheet.Height;
    }

    public void Setup(INewsFeedStoryInfo story)
    {
        if (story.IsNew) newsController.SetNewsFeedStorySeen(story);
        mainMenuController.RefreshRoostering();
        if (newsFeedElement) newsFeedElement.Setup(story, close: TryClose);
        if (sections) sections.Setup(story, isTitleContent: false, TryClose, newsFeedElement ? newsFeedElement.ShownImage : null);
        if (scrollRect) scrollRect.NormalizedPosition = Vector2.UnitY;
    }

    // Pictures load while the player reads, and some of them change the story's height.
    protected override void OnLateUpdate()
    {
        base.OnLateUpdate();
        if (!sheet || !scrollRect || !scrollRect.Content) return;
        var height = Math.Min(maxHeight, scrollRect.Content.Height + sheet.Height - scrollRect.Window.Height);
        if (MathF.Abs(height - sheet.Height) > 0.5f) sheet.SetSize(1, height);
    }

    /// <summary>Releases the story's pictures and videos now, rather than when the next story opens.</summary>
    protected override void OnTransitionOutComplete()
    {
        if (newsFeedElement) newsFeedElement.CleanupUI();
        if (sections) sections.CleanupUI();
        base.OnTransitionOutComplete();
    }
}
