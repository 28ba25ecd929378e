/*
 * Turns authored templates into a dictionary with at most one material for each type, each with
 * its place in the drawing order. MakeMaterials fills it on injection, so lookups find nothing
 * before that. Every entry goes through Add, which skips a template that isn't set, so a type can
 * be without a material. GetMaterial then logs an error and returns null, which callers have to
 * handle. Two further haze materials are copied from entries on demand and kept outside the
 * dictionary.
 */
using static Kestrine.Play.Drawing.RhythmGameMaterialType;

namespace Kestrine.Play.Drawing;

/// <summary>
/// Provides the materials of a play, one for each kind of object, so that the objects are drawn in a fixed order. The materials are copies,
/// since a play may change their colours.
/// </summary>
public sealed class RhythmGameMaterialProvider : Component
{
    /// <summary>
    /// These are templates for the copies made below. One template can serve several types, and if
    /// it isn't set, all of those types go without a material.
    /// </summary>
    [Authored] Material? rhythmGameSpriteElementMaterial = null;
    [Authored] Material? interactionBendyMaterial = null;
    [Authored] Material? interactionDeluxeBendyMaterial = null;
    [Authored] Material? interactionHazeBendyMaterial = null;
    [Authored] Material? interactionArrowHazeBendyMaterial = null;
    [Authored] Material? interactionCheckpointOutlineBendyMaterial = null;
    [Authored] Material? trackParticlesAdditiveBendyMaterial = null;
    [Authored] Material? trackEqualizerMaterial = null;
    [Authored] Material? interactionBendySwitchHoldBaseMaterial = null;
    [Authored] Material? interactionBendySwitchHoldBaseDepthMaterial = null;
    [Authored] Material? interactionBendySwitchHoldRimMaterial = null;
    [Authored] Material? interactionBendySwitchHoldRimDepthMaterial = null;
    [Authored] Material? interactionBendySwitchHoldInnerMaterial = null;
    [Authored] Material? interactionBendySwitchHoldHazeMaterial = null;
    [Authored] Material? interactionBendyBasicSwitchHoldBaseMaterial = null;
    [Authored] Material? interactionBendyBasicSwitchHoldBaseDepthMaterial = null;
    [Authored] Material? interactionBendyBasicSwitchHoldRimMaterial = null;
    [Authored] Material? interactionBendyBasicSwitchHoldRimDepthMaterial = null;
    [Authored] Material? interactionBendyBasicSwitchHoldInnerMaterial = null;
    [Authored] Material? interactionBendyBasicSwitchHoldHazeMaterial = null;
    [Authored] Material? perfectPlusFeedbackPulseMaterial = null;
    [Authored] Material? interactionBendyTotaliserTileBaseMaterial = null;

    // The place of each material in the drawing order. Materials with lower numbers are drawn first.
    [Authored] int trackDarkGradientBendyMaterialRenderQueue = 3001;
    [Authored] int trackBeatLineBendyMateralRenderQueue = 3017;
    [Authored] int trackPerfectIndentationBendyRenderQueue = 3018;
    [Authored] int trackPerfectBarBendyMaterialRenderQueue = 3019;
    [Authored] int trackPerfectBarDeluxeOutlineMaterialRenderQueue = 3021;
    [Authored] int perfectBarGlowMaterialRenderQueue = 3022;
    /// <summary>
    /// Lane feedback and the perfect text have the same default number, so the numbers set no order
    /// between these two.
    /// </summary>
    [Authored] int trackLaneFeedbackBendyMaterialRenderQueue = 3025;
    [Authored] int trackPerfectTextBendyMaterialRenderQueue = 3025;
    [Authored] int trackLaneMissFeedbackBendyMaterialRenderQueue = 3030;
    [Authored] int interactionBendyDebugVisualsTapAreaMateralRenderQueue = 3040;
    /// <summary>
    /// One below the ordinary notes, so by default hit notes are drawn before them.
    /// </summary>
    [Authored] int interactionHitBendyMateralRenderQueue = 3049;
    /// <summary>
    /// By default, ordinary and deluxe notes, checkpoint outlines and the bases and rims of switch
    /// holds all have 3050. The numbers alone don't decide which of them comes first.
    /// </summary>
    [Authored] int interactionBendyMateralRenderQueue = 3050;
    [Authored] int interactionCheckpointOutlineBendyMateralRenderQueue = 3050;
    [Authored] int interactionSwitchHoldBaseMateralRenderQueue = 3050;
    [Authored] int interactionHazeBendyMaterialRenderQueue = 3051;
    [Authored] int interactionArrowBendyMateralRenderQueue = 3051;
    /// <summary>
    /// Used for the depth variants of both base and rim. By default they come after the plain base
    /// and rim at 3050, and before the inner part at 3052.
    /// </summary>
    [Authored] int interactionSwitchHoldBaseDynamicMateralRenderQueue = 3051;
    [Authored] int interactionTotaliserTileBaseMateralRenderQueue = 3052;
    [Authored] int interactionArrowHazeBendyMateralRenderQueue = 3052;
    [Authored] int interactionSwitchHoldInnerMateralRenderQueue = 3052;
    [Authored] int interactionPerfectPlusFeedbackPulseMaterialRenderQueue = 3053;
    [Authored] int interactionSwitchHoldHazeMateralRenderQueue = 3054;
    [Authored] int interactionCheckpointLogoMaterialRenderQueue = 3055;
    [Authored] int missedMarkerBendyMateralRenderQueue = 3100;
    /// <summary>
    /// The highest default, so the intensity glow is drawn after everything else placed by these
    /// fields.
    /// </summary>
    [Authored] int trackIntensityGlowMaterialRenderQueue = 4999;

    /// <summary>
    /// Has an entry only where the template was set. Use TryGetValue unless the template has been
    /// checked, because the indexer throws for a missing type.
    /// </summary>
    readonly Dictionary<RhythmGameMaterialType, Material> materialsByMaterialType = [];
    Material? totaliserEventHazeMaterial, totaliserEventHazeArrowMaterial;

    /// <summary>
    /// The Add calls have to come before the steps that change single entries, since those steps
    /// look in the dictionary for what was added. Without a game setup, no materials for switch
    /// holds are made.
    /// </summary>
    [Inject]
    void MakeMaterials([Inject(Optional = true)] GameSetup? gameSetup, KestrineFeatureScaling featureScaling)
    {
        Add(
            trackParticlesAdditiveBendyMaterial,
            (TrackIntensityGlowBendy, trackIntensityGlowMaterialRenderQueue),
            (PerfectBarGlow, perfectBarGlowMaterialRenderQueue));
        // Each type gets its own copy of the sprite template, so that it can have its own queue.
        // The three sizes of checkpoint logo share one number.
        Add(
            rhythmGameSpriteElementMaterial,
            (TrackDarkGradientBendy, trackDarkGradientBendyMaterialRenderQueue),
            (TrackBeatLineBendy, trackBeatLineBendyMateralRenderQueue),
            (TrackPerfectIndentationBendy, trackPerfectIndentationBendyRenderQueue),
            (TrackPerfectBarBendy, trackPerfectBarBendyMaterialRenderQueue),
            (PerfectBarDeluxeOutline, trackPerfectBarDeluxeOutlineMaterialRenderQueue),
            (TrackLaneFeedbackBendy, trackLaneFeedbackBendyMaterialRenderQueue),
            (TrackPerfectTextBendy, trackPerfectTextBendyMaterialRenderQueue),
            (TrackLaneMissFeedbackBendy, trackLaneMissFeedbackBendyMaterialRenderQueue),
            (InteractionBendyDebugVisualsTapArea, interactionBendyDebugVisualsTapAreaMateralRenderQueue),
            (InteractionCheckPointLogo, interactionCheckpointLogoMaterialRenderQueue),
            (InteractionCheckPointLogoMedium, interactionCheckpointLogoMaterialRenderQueue),
            (InteractionCheckPointLogoSmall, interactionCheckpointLogoMaterialRenderQueue),
            (MissedMarkerBendy, missedMarkerBendyMateralRenderQueue));
        // An event's icon is a sprite. If there is no material for sprites, the icon can't be shown, so it needs no tile below it.
        if (rhythmGameSpriteElementMaterial)
            Add(
                interactionBendyTotaliserTileBaseMaterial,
                (InteractionTotaliserEventBaseTile, interactionTotaliserTileBaseMateralRenderQueue));

        Add(
            interactionBendyMaterial,
            (InteractionBendyHit, interactionHitBendyMateralRenderQueue),
            (InteractionBendy, interactionBendyMateralRenderQueue),
            (InteractionArrow, interactionArrowBendyMateralRenderQueue));
        // The condition matches the one in Add, so the entry is sure to exist when the indexer
        // reads it. Of the three types made from this template, only the one for hit notes gets
        // this property.
        if (interactionBendyMaterial) materialsByMaterialType[InteractionBendyHit].Properties.Set(Shader.Property("_Shatter"), 1);
        Add(interactionDeluxeBendyMaterial, (InteractionDeluxeBendy, interactionBendyMateralRenderQueue));
        Add(interactionCheckpointOutlineBendyMaterial, (InteractionCheckPointOutline, interactionCheckpointOutlineBendyMateralRenderQueue));
        Add(interactionHazeBendyMaterial, (InteractionBendyHaze, interactionHazeBendyMaterialRenderQueue));
        Add(interactionArrowHazeBendyMaterial, (InteractionArrowHaze, interactionArrowHazeBendyMateralRenderQueue));
        Add(perfectPlusFeedbackPulseMaterial, (PerfectPlusFeedbackPulse, interactionPerfectPlusFeedbackPulseMaterialRenderQueue));

        // Add would skip a missing template too, but the argument reads its Queue before Add runs,
        // so the check has to be here. This is the only type that takes its place from the
        // template instead of a field.
        if (trackEqualizerMaterial) Add(trackEqualizerMaterial, (RhythmGameMaterialType.TrackEqualizer, trackEqualizerMaterial.Queue));
        if (gameSetup != null && MayHaveSwitchHolds(gameSetup)) AddSwitchHolds(featureScaling.UseBasicSwitchHoldVisuals);

        // Arrows, icons and miss markers lie on notes and are drawn after them, without a depth test: the depth of crossing ribbons would
        // hide them.
        foreach (var type in (ReadOnlySpan<RhythmGameMaterialType>)
            [InteractionArrow, InteractionCheckPointLogo, InteractionCheckPointLogoMedium, InteractionCheckPointLogoSmall,
                InteractionTotaliserEventBaseTile, MissedMarkerBendy])
            if (materialsByMaterialType.TryGetValue(type, out var material)) material.TestsDepth = false;
    }

    /// <summary>
    /// The notes are searched only if neither flag is set. With either flag, the materials are made
    /// even if no note in the beat map is a switch hold.
    /// </summary>
    static bool MayHaveSwitchHolds(GameSetup gameSetup) => gameSetup.IsProMode || gameSetup.IsBeingWritten
        || gameSetup.BeatMap.GetInteractionData().Any(static note => note.SwitchHoldInteractionData != null);

    /// <summary>
    /// The flag selects templates only. Types and queues are the same for both sets, so callers of
    /// GetMaterial needn't know which is in use. A template missing from the chosen set isn't
    /// replaced by its counterpart from the other.
    /// </summary>
    void AddSwitchHolds(bool basic)
    {
        Add(
            basic ? interactionBendyBasicSwitchHoldBaseMaterial : interactionBendySwitchHoldBaseMaterial,
            (InteractionBendySwitchHoldBase, interactionSwitchHoldBaseMateralRenderQueue));
        Add(
            basic ? interactionBendyBasicSwitchHoldBaseDepthMaterial : interactionBendySwitchHoldBaseDepthMaterial,
            (InteractionBendySwitchHoldBaseDepth, interactionSwitchHoldBaseDynamicMateralRenderQueue));
        Add(
            basic ? interactionBendyBasicSwitchHoldRimMaterial : interactionBendySwitchHoldRimMaterial,
            (InteractionBendySwitchHoldRim, interactionSwitchHoldBaseMateralRenderQueue));
        Add(
            basic ? interactionBendyBasicSwitchHoldRimDepthMaterial : interactionBendySwitchHoldRimDepthMaterial,
            (InteractionBendySwitchHoldRimDepth, interactionSwitchHoldBaseDynamicMateralRenderQueue));
        Add(
            basic ? interactionBendyBasicSwitchHoldInnerMaterial : interactionBendySwitchHoldInnerMaterial,
            (InteractionBendySwitchHoldInner, interactionSwitchHoldInnerMateralRenderQueue));
        Add(
            basic ? interactionBendyBasicSwitchHoldHazeMaterial : interactionBendySwitchHoldHazeMaterial,
            (InteractionBendySwitchHoldHaze, interactionSwitchHoldHazeMateralRenderQueue));
    }

    /// <summary>
    /// Makes one copy of the template for each kind. If a type is added twice, the later copy
    /// replaces the earlier one.
    /// </summary>
    void Add(Material? source, params ReadOnlySpan<(RhythmGameMaterialType Type, int Queue)> kinds)
    {
        if (!source) return;
        foreach ((var type, var queue) in kinds) materialsByMaterialType[type] = new(source) { Name = type.ToString(), Queue = queue };
    }

    /// <summary>
    /// The two haze copies for event tiles aren't included, so a change applied to all of these
    /// materials doesn't reach them.
    /// </summary>
    public IEnumerable<Material> Materials => materialsByMaterialType.Values;

    /// <summary>
    /// Returns the stored instance, so a change made to it affects everything that uses this type's
    /// material.
    /// </summary>
    public Material? GetMaterial(RhythmGameMaterialType type)
    {
        if (materialsByMaterialType.TryGetValue(type, out var material)) return material;
        Logger.ErrorCh("Game", ErrorCodes.RhythmGameInteractionInvalidMaterial, "No material created for type", type);
        return null;
    }

    /// <summary>Returns a copy of the glow's material, so that notes with event tiles can have a glow of another colour.</summary>
    public Material? GetHazeMaterialForTotaliserEvent() => Copy(ref totaliserEventHazeMaterial, InteractionBendyHaze);
    /// <summary>
    /// Arrows have a field of their own, because their glow is copied from a different type.
    /// </summary>
    public Material? GetHazeMaterialForTotaliserEventArrow() => Copy(ref totaliserEventHazeArrowMaterial, InteractionArrowHaze);

    /// <summary>
    /// The ref parameter lets one method fill either field. The first successful call stores a copy
    /// and later calls return that same one. If the type has no material, nothing is stored, so
    /// each call looks it up again, logs the error again and returns null.
    /// </summary>
    Material? Copy(ref Material? copy, RhythmGameMaterialType type)
    {
        if (!copy && GetMaterial(type) is { } original) copy = new(original);
        return copy;
    }
}
