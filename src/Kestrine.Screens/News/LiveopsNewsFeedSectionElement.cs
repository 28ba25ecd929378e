using Kestrine.Game.UI.Images;

namespace Kestrine.Screens.News;

/// <summary>A part of a story.</summary>
public abstract class LiveopsNewsFeedSectionElement : UIElement
{
    /// <param name="close">For a part that leads elsewhere.</param>
    public abstract void SetupForContent(BaseNewsFeedStoryContent content, Action close);
}

public sealed class LiveopsNewsFeedSectionElement_Text : LiveopsNewsFeedSectionElement
{
    [Authored] TamberText textLabel = null!;

    public override void SetupForContent(BaseNewsFeedStoryContent content, Action close) =>
        textLabel.SetStoryText(((TextNewsFeedStoryContent)content).text);
}

public sealed class LiveopsNewsFeedSectionElement_StreamableImage : LiveopsNewsFeedSectionElement
{
    [Authored] StreamableImageUI streamableImage = null!;

    public override void SetupForContent(BaseNewsFeedStoryContent content, Action close) =>
        streamableImage.Load(((StreamableImageNewsFeedStoryContent)content).image);
}
