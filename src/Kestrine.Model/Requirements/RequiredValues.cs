namespace Kestrine.Model.Requirements;

[Record]
public partial class RequirementAndReward : TesselItem
{
    [F(1)] public RequirementTemplate? requirement;
    [F(2)] public BaseRewardTemplate[] reward;
}

[Record]
public partial class RequirementAndValue : TesselItem
{
    /// <summary>The condition under which the value applies. If null, the value always applies.</summary>
    [F(1)] public RequirementTemplate? requirement;
    [F(2, ZigZag)] public int value;
}
