/*
 * Polls both ad controllers on each update, but rewrites the status text only when something
 * differs from what it shows. OnUpdate keeps the last values in shownState and shown, and builds
 * the text from them, with Describe wording the line for each ad type. Setup has to create the
 * text first, because the first update already writes to it.
 */
using Kestrine.Game.Ads;

namespace Kestrine.Workshop.Overlay;

/// <summary>Shows whether the ad library is initialised, and whether an ad of each type is loaded.</summary>
public sealed class QAOverlayVideoAdsInitStateElement : QAOverlayElement
{
    static readonly VideoAdType[] types = Enum.GetValues<VideoAdType>();

    [Inject] readonly VideoAdController videoAdController = null!;
    [Inject] readonly LumoraVideoAdController lumoraVideoAdController = null!;

    readonly (bool ShouldLoad, bool IsLoading, bool IsReady)[] shown = new (bool, bool, bool)[types.Length];
    VideoAdController.InitialisationStateType? shownState;
    TamberText state = null!;

    protected override void Setup(ToolList controls) => state = controls.Status();

    protected override void OnUpdate()
    {
        // shownState starts as null, which differs from every state, so the first update writes
        // the text.
        var isStale = shownState != videoAdController.InitialisationState;
        shownState = videoAdController.InitialisationState;
        for (var i = 0; i < types.Length; i++)
        {
            var now = (lumoraVideoAdController.ShouldLoadVideoOfType(types[i]).ShouldLoadVideo, videoAdController.IsAdLoading(types[i]),
                videoAdController.IsAdReady(types[i]));
            // The loop can't stop at the first difference, since the text is built from the whole
            // array.
            isStale |= now != shown[i];
            shown[i] = now;
        }
        if (!isStale) return;
        var ads = types.Select((type, i) => $"\n{type}: {Describe(shown[i])}");
        state.SetLocalisedText($"Ads: {shownState}" + string.Concat(ads));
    }

    static string Describe((bool ShouldLoad, bool IsLoading, bool IsReady) ad)
    {
        var stage = ad.IsReady ? "ready to show"
            : ad.IsLoading ? "loading" : "ready to load";
        return ad.ShouldLoad ? stage : stage + ", not needed now";
    }
}
