namespace Gallery.Scenes;

/// <summary>A swipe on the home screen leads to the next song, and a second swipe leads back.</summary>
public sealed class Swiping : Home
{
    public override float Duration => 2.6f;

    public override void Update(float time)
    {
        // Time stands still while a song is loaded.
        Await(() => !Background.IsBusy);
        Swipe(time - 1, 700, 400);
        Swipe(time - 1.8f, 400, 700);
    }

    /// <summary>Swipes sideways for a tenth of a second. The positions are those on a screen with a width of 1080.</summary>
    static void Swipe(float since, float from, float to)
    {
        if (since is < 0 or > 0.13f) return;
        var phase = since < 1 / 60f ? TouchPhase.Began : since < 0.1f ? TouchPhase.Moved : TouchPhase.Ended;
        Input.Inject(1, phase, new(Display.Width / 1080f * float.Lerp(from, to, Math.Min(since * 10, 1)), Display.Height * 0.7f),
            Time.Unscaled);
    }
}
