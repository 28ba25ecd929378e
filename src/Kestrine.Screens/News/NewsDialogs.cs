using System.Collections;
using Kestrine.Game.News;

namespace Kestrine.Screens.News;

/// <summary>Opens a story in the dialog that the configuration names for its kind, or in the usual one.</summary>
public sealed class NewsDialogs(ScreenManager screenManager, VantorFactory vantorFactory, ICoroutineRunner coroutineRunner)
{
    /// <param name="onOpen">Called when the dialog opens. By then the story counts as read.</param>
    public void Open(INewsFeedStoryInfo story, Action? onOpen = null) => coroutineRunner.StartCoroutine(Show(story, onOpen));

    /// <summary>Ends when the player has closed the story.</summary>
    public IEnumerator Show(INewsFeedStoryInfo story, Action? onOpen = null) =>
        screenManager.ShowDialog<LiveopsNewsFeedDialog>(story.PopupPrefab, vantorFactory, dialog =>
        {
            dialog.Setup(story);
            onOpen?.Invoke();
        });
}
