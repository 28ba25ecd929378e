using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Pictures;
using Kestrine.Online;
using Kestrine.Screens.Popups;

namespace Kestrine.Screens.News;

/// <summary>A part of a story. It takes no notice of content of another kind.</summary>
public abstract class LiveopsNewsFeedSectionElement : UIElement
{
    /// <param name="close">For a part that leads elsewhere.</param>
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
        // One that doesn't come leaves no hole.
        streamableImage.Load(image, () => Object.Active = streamableImage.Texture);
    }
}

public sealed class LiveopsNewsFeedSectionElement_Video : LiveopsNewsFeedSectionElement
{
    [Inject] readonly KestrineFeatureScaling featureScaling = null!;

    [Authored] VideoPlayerElement? videoPlayer = null;
    /// <summary>For a film that can't be shown here: the browser may know its format.</summary>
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
