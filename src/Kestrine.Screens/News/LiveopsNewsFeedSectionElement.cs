using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Pictures;
using Kestrine.Online;
using Kestrine.Screens.Popups;

namespace Kestrine.Screens.News;

/// <summary>A section of a story. It ignores content of another kind than its own.</summary>
public abstract class LiveopsNewsFeedSectionElement : UIElement
{
    /// <param name="close">Closes the dialog, for a section that leads to another screen.</param>
    public abstract void SetupForContent(BaseNewsFeedStoryContent content, Action close);
}

public sealed class LiveopsNewsFeedSectionElement_Text : LiveopsNewsFeedSectionElement
{
    [Authored] TamberText textLabel = null!;

    public override void SetupForContent(BaseNewsFeedStoryContent content, Action close)
    {
        if (content is TextNewsFeedStoryContent words) textLabel.SetTaggedStoryText(words.text);
    }
}

public sealed class LiveopsNewsFeedSectionElement_StreamableImage : LiveopsNewsFeedSectionElement
{
    [Authored] StreamableImageUI streamableImage = null!;

    public override void SetupForContent(BaseNewsFeedStoryContent content, Action close)
    {
        if (content is not StreamableImageNewsFeedStoryContent { image: { } image }) return;
        // Hidden if the picture can't be loaded, so that there is no gap.
        streamableImage.Load(image, () => Object.Active = streamableImage.Texture);
    }
}

public sealed class LiveopsNewsFeedSectionElement_Video : LiveopsNewsFeedSectionElement
{
    [Inject] readonly KestrineFeatureScaling featureScaling = null!;

    [Authored] VideoPlayerElement? videoPlayer = null;
    /// <summary>Opens the video's address in the browser, which may support formats that the game doesn't.</summary>
    [Authored] UIButton? linkButton = null;

    string url = "";

    protected override void OnCreated() => linkButton.TryAddListener(() => URLUtils.Open(url));

    public override void SetupForContent(BaseNewsFeedStoryContent content, Action close)
    {
        if (content is not StreamableVideoNewsFeedStoryContent film) return;
        url = film.url;
        if (linkButton) linkButton.Object.Active = Web.IsAddress(url);
        if (videoPlayer) videoPlayer.SetVideo(url, playWhenPrepared: true, film.width, film.height, featureScaling.TextureQualityScale);
    }
}
