/*
 * Registers the services for note visuals with the container, each created lazily on first use.
 * Most are bound directly. For the ribbon builder, the ribbon pool and the visual factory,
 * BindEither picks one of two classes from the settings. The settings are read at that first
 * resolve, so they have to be bound by then, but not before BindNoteVisuals is called.
 */
using Kestrine.Play.NoteVisuals.Ribbons;

namespace Kestrine.Play.NoteVisuals;

public static class VisualServices
{
    /// <summary>Binds the classes that draw the notes, except the materials, which belong to the play's scene.</summary>
    public static void BindNoteVisuals(this DiContainer container)
    {
        container.Bind<KestrinePooling>().Lazy();
        container.Bind<TileIconFactory>().Lazy();
        container.Bind<RhythmGameMeshElementCache>().Lazy();
        container.Bind<RhythmGameSplineVisualDefines>().Lazy();
        container.Bind<RhythmGameSplineMeshFactory>().Lazy();
        // Builder and pool share the condition HasBasicRibbons so that they match: the basic pool
        // bends its ribbons during Setup, while the dynamic one leaves that to later frames.
        container.BindEither<RhythmGameSplineVisualBuilder, RhythmGameSplineVisualBuilderBasic, RhythmGameSplineVisualBuilderDynamic>(
            HasBasicRibbons);
        container.BindEither<IRhythmGameSplineVisualPool, RhythmGameSplineVisualPoolBasic, RhythmGameSplineVisualPoolDynamic>(
            HasBasicRibbons);
        // Any pooling type other than PoolAndSetupWhenVisible selects the preloading factory.
        container.BindEither<IInteractionVisualFactory, PoolingGameInteractionVisualFactory, PreloadingGameInteractionVisualFactory>(
            resolving =>
            resolving.Resolve<DeviceSettings>()!.Developer.InteractionPoolingType.Value == InteractionPoolingType.PoolAndSetupWhenVisible);
    }

    static bool HasBasicRibbons(DiContainer resolving) => resolving.Resolve<GameInteractionData>()!.UseBasicSwitchHoldVisuals;

    /// <summary>Binds one of two implementations. Which one is decided when the type is first resolved.</summary>
    static void BindEither<T, TFirst, TSecond>(
        this DiContainer container, Func<DiContainer, bool> takesFirst) where TFirst : T where TSecond : T =>
        container.Bind<T>().FromMethod(resolving =>
        {
            var injector = resolving.Resolve<DiInjector>()!;
            // True selects the first of the two classes, so their order in the type arguments
            // matters. The injector creates the instance, which lets its constructor parameters be
            // supplied from the container.
            return takesFirst(resolving) ? injector.CreateInstance<TFirst>()! : injector.CreateInstance<TSecond>()!;
        }).Lazy();
}
