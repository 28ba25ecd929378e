/*
 * Registers the makers of note visuals, choosing by device between basic and dynamic ribbons and
 * between preloaded and pooled notes.
 */
using Kestrine.Game.Play.Visuals.Ribbons;

namespace Kestrine.Game.Play.Visuals;

public static class VisualServices
{
    /// <summary>What draws the notes. The materials come with the play's scene.</summary>
    public static void BindNoteVisuals(this DiContainer container, DeviceSettings deviceSettings, KestrineFeatureScaling featureScaling)
    {
        container.Bind<RhythmGameMeshElementCache>().Lazy();
        container.Bind<RhythmGameSplineVisualDefines>().Lazy();
        container.Bind<RhythmGameSplineMeshFactory>().Lazy();
        if (featureScaling.UseBasicSwitchHoldVisuals)
        {
            // The ribbon builder and the ribbon pool are switched together, so that both are of
            // the same sort; a new sort needs an entry for each.
            container.Bind<RhythmGameSplineVisualBuilder>().From<RhythmGameSplineVisualBuilderBasic>().Lazy();
            container.Bind<IRhythmGameSplineVisualPool>().From<RhythmGameSplineVisualPoolBasic>().Lazy();
        }
        else
        {
            container.Bind<RhythmGameSplineVisualBuilder>().From<RhythmGameSplineVisualBuilderDynamic>().Lazy();
            container.Bind<IRhythmGameSplineVisualPool>().From<RhythmGameSplineVisualPoolDynamic>().Lazy();
        }
        DiBindingChain<IInteractionVisualFactory> factory = container.Bind<IInteractionVisualFactory>();
        // The chain begun above is finished by one of two factories. Only the setting that
        // prepares all notes at startup picks preloading; any other value falls to pooling.
        if (deviceSettings.InteractionPoolingType.Value == InteractionPoolingType.SetupAllInteractionsAtStartup) factory.From<PreloadingGameInteractionVisualFactory>().Lazy();
        else factory.From<PoolingGameInteractionVisualFactory>().Lazy();
    }
}
