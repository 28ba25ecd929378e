/*
 * Copies the authored materials when the feature scaling is injected, and hands the copies out by
 * type. OnInject passes the sources to Add with their types and queue numbers, and Add stores one
 * named copy per type in the dictionary that GetMaterial reads. A type whose source isn't set gets
 * no entry. Materials with a higher queue number are drawn later, so the numbers in OnInject and
 * AddSwitchHolds together decide what covers what. Two further haze copies are made only when they
 * are first requested.
 */
using static Kestrine.Play.Stage.RhythmGameMaterialType;

namespace Kestrine.Play.Stage;

/// <summary>
/// One material for each kind of thing in a play, so that all are drawn in a fixed order. They are copies: a play may tint them.
/// </summary>
public sealed class RhythmGameMaterialProvider : Component
{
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

    /// <summary>
    /// Filled by OnInject, so GetMaterial finds nothing before the injection has run.
    /// </summary>
    readonly Dictionary<RhythmGameMaterialType, Material> materialsByMaterialType = [];
    Material? totaliserEventHazeMaterial, totaliserEventHazeArrowMaterial;

    [Inject]
    void OnInject(KestrineFeatureScaling featureScaling)
    {
        Add(trackParticlesAdditiveBendyMaterial, (TrackIntensityGlowBendy, 4999), (PerfectBarGlow, 3022));
        // One source becomes many copies here, each with its own place in the order: beat lines
        // (3017) come before the perfect bar (3019), and missed markers (3100) after both.
        Add(rhythmGameSpriteElementMaterial,
            (TrackDarkGradientBendy, 3001), (TrackBeatLineBendy, 3017), (TrackPerfectIndentationBendy, 3018), (TrackPerfectBarBendy, 3019),
            (PerfectBarDeluxeOutline, 3021), (TrackLaneFeedbackBendy, 3025), (TrackPerfectTextBendy, 3025),
            (TrackLaneMissFeedbackBendy, 3030), (InteractionBendyDebugVisualsTapArea, 3040), (InteractionCheckPointLogo, 3055),
            (InteractionCheckPointLogoMedium, 3055), (InteractionCheckPointLogoSmall, 3055), (MissedMarkerBendy, 3100));
        Add(interactionBendyTotaliserTileBaseMaterial, (InteractionTotaliserEventBaseTile, 3052));
        // The hit copy is drawn just before the normal notes, 3049 against 3050. Arrows follow at
        // 3052, so they end up on top of the notes.
        Add(interactionBendyMaterial, (InteractionBendyHit, 3049), (InteractionBendy, 3050), (InteractionArrow, 3052));
        // Add skips a source that isn't set, and the indexer would then throw, so the same check
        // is needed here.
        if (interactionBendyMaterial) materialsByMaterialType[InteractionBendyHit].Properties.Set(Shader.Property("_Shatter"), 1);
        Add(interactionDeluxeBendyMaterial, (InteractionDeluxeBendy, 3050));
        Add(interactionCheckpointOutlineBendyMaterial, (InteractionCheckPointOutline, 3050));
        Add(interactionHazeBendyMaterial, (InteractionBendyHaze, 3051));
        Add(interactionArrowHazeBendyMaterial, (InteractionArrowHaze, 3052));
        Add(perfectPlusFeedbackPulseMaterial, (PerfectPlusFeedbackPulse, 3053));
        // The queue is read from the source before Add can check it for null, hence the check out
        // here. This copy keeps the authored queue instead of getting a fixed number.
        if (trackEqualizerMaterial) Add(trackEqualizerMaterial, (RhythmGameMaterialType.TrackEqualizer, trackEqualizerMaterial.Queue));
        AddSwitchHolds(featureScaling.UseBasicSwitchHoldVisuals);
        // These lie on notes and are drawn after them. Ribbons that cross keep their depth, which would hide them.
        foreach (var type in (ReadOnlySpan<RhythmGameMaterialType>)
            [InteractionArrow, InteractionCheckPointLogo, InteractionCheckPointLogoMedium, InteractionCheckPointLogoSmall,
                InteractionTotaliserEventBaseTile, MissedMarkerBendy])
            if (materialsByMaterialType.TryGetValue(type, out var material)) material.TestsDepth = false;
    }

    /// <summary>
    /// Both looks are stored under the same types, so whoever asks for a material needn't know
    /// which look is in use. In either one, base and rim (3050) come first, then their depth types
    /// (3051), the inner part (3052) and the haze (3054).
    /// </summary>
    void AddSwitchHolds(bool basic)
    {
        Add(
            basic ? interactionBendyBasicSwitchHoldBaseMaterial : interactionBendySwitchHoldBaseMaterial,
            (InteractionBendySwitchHoldBase, 3050));
        Add(
            basic ? interactionBendyBasicSwitchHoldBaseDepthMaterial : interactionBendySwitchHoldBaseDepthMaterial,
            (InteractionBendySwitchHoldBaseDepth, 3051));
        Add(
            basic ? interactionBendyBasicSwitchHoldRimMaterial : interactionBendySwitchHoldRimMaterial,
            (InteractionBendySwitchHoldRim, 3050));
        Add(
            basic ? interactionBendyBasicSwitchHoldRimDepthMaterial : interactionBendySwitchHoldRimDepthMaterial,
            (InteractionBendySwitchHoldRimDepth, 3051));
        Add(
            basic ? interactionBendyBasicSwitchHoldInnerMaterial : interactionBendySwitchHoldInnerMaterial,
            (InteractionBendySwitchHoldInner, 3052));
        Add(
            basic ? interactionBendyBasicSwitchHoldHazeMaterial : interactionBendySwitchHoldHazeMaterial,
            (InteractionBendySwitchHoldHaze, 3054));
    }

    /// <summary>
    /// Name and queue are set on the copy, so the source stays as authored. If a type is added
    /// twice, the last copy replaces the earlier one.
    /// </summary>
    void Add(Material? source, params ReadOnlySpan<(RhythmGameMaterialType Type, int Queue)> kinds)
    {
        if (!source) return;
        foreach ((var type, var queue) in kinds) materialsByMaterialType[type] = new(source) { Name = type.ToString(), Queue = queue };
    }

    /// <summary>
    /// Returns the stored instance itself, so a property set on it affects everything that shares
    /// it. For a type without an entry, it logs an error and returns null, which callers must
    /// handle.
    /// </summary>
    public Material? GetMaterial(RhythmGameMaterialType type)
    {
        if (materialsByMaterialType.TryGetValue(type, out var material)) return material;
        Logger.ErrorCh("Game", 1600, "No material created for type ", type);
        return null;
    }

    /// <summary>Its own, since all notes that share a glow share its colour.</summary>
    public Material? GetHazeMaterialForTotaliserEvent() => Copy(ref totaliserEventHazeMaterial, InteractionBendyHaze);
    public Material? GetHazeMaterialForTotaliserEventArrow() => Copy(ref totaliserEventHazeArrowMaterial, InteractionArrowHaze);

    /// <summary>
    /// Fills the given field at the first call, and returns the same copy from then on. It copies
    /// the provider's own material, not the authored one. If that is missing, the field stays null,
    /// and each further call tries and logs again.
    /// </summary>
    Material? Copy(ref Material? copy, RhythmGameMaterialType type)
    {
        if (!copy && GetMaterial(type) is { } original) copy = new(original);
        return copy;
    }
}
