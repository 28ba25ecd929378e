/*
 * Records settings that a player changed, as one subclass of the empty
 * PlayerCustomisationsAuditData for each setting. Readers tell from the subclass which setting an
 * entry concerns, and from its one field the value.
 */
namespace Kestrine.Model.Cosmetics;

[Family]
public partial class PlayerCustomisationsAuditData : TesselItem;

[Kind(103)]
public partial class PerfectPlusOverrideCustomisationsAuditData : PlayerCustomisationsAuditData
{
    [F(1)] public partial RhythmGameScoreColourCollection? ColourOverride { get; set; }
}

[Kind(104)]
public partial class AutoShuffleEnabledCustomisationsAuditData : PlayerCustomisationsAuditData
{
    [F(1)] public bool enabled;
}

[Kind(105)]
public partial class SetAccuracyModeAuditData : PlayerCustomisationsAuditData
{
    [F(1)] public bool Enabled;
}

[Kind(106)]
public partial class SetAccuracyTextAuditData : PlayerCustomisationsAuditData
{
    [F(1)] public bool enabled;
}
