namespace Kestrine.Model.Tutorials;

[Record]
public partial class FtueFlowTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public string analyticsFlowName;
}

[Record]
public partial class FtueTriggerGroup : TesselItem
{
    [F(1)] public FtueTriggerEventType trigger;
    [F(2)] public partial FtueTriggerableTemplate? triggerable { get; set; }
}

[Record]
public partial class FtueTriggerTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public string[] abGroups;
    [F(4)] public FtueTriggerEventType trigger;
    [F(5)] public RequirementTemplate? requirement;
    [F(6)] public BaseActionTemplate[] actions;
    [F(7)] public int priority;
    [F(9)] public bool cancelNormalFlow;
    [F(10)] public bool continueTriggeringOthers;
    [F(11)] public bool sendAnalyticsEvent;
    [F(12)] public partial FtueFlowTemplate? flow { get; set; }
    [F(14)] public partial FtueTriggerableTemplate? triggerable { get; set; }
    [F(15)] public FtueTriggerGroup[] triggers;
    [F(16)] public bool ignoreSkipFTUE;
}

[Record]
public partial class FtueTriggerablesConfig : TesselItem
{
    [F(1)] public partial FtueTriggerableTemplate? starRoadVenueUnlocked { get; set; }
    [F(2)] public partial FtueTriggerableTemplate? showdownTotalLeaderboardDialog { get; set; }
}

[Record]
public partial class FtueUiElementTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3, Repeated)] public string[] abGroups;
    [F(4)] public string[] uiElements;
    [F(5)] public RequirementTemplate? showRequirement;
}
