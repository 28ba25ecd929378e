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
    /// <summary>The test groups whose players get the actions. Empty for all players.</summary>
    [F(3)] public string[] abGroups;
    /// <summary>The event that sets off the actions.</summary>
    [F(4)] public FtueTriggerEventType trigger;
    /// <summary>The condition that must also be met when the event happens.</summary>
    [F(5)] public RequirementTemplate? requirement;
    [F(6)] public BaseActionTemplate[] actions;
    /// <summary>If several triggers wait for the same event, those with higher numbers come first.</summary>
    [F(7)] public int priority;
    /// <summary>Whether the game skips what it would normally do after the event.</summary>
    [F(9)] public bool cancelNormalFlow;
    /// <summary>Whether the next trigger that waits for the same event is run, too.</summary>
    [F(10)] public bool continueTriggeringOthers;
    /// <summary>Whether the player's progress is reported to analytics.</summary>
    [F(11)] public bool sendAnalyticsEvent;
    /// <summary>The tutorial to which the trigger's analytics events belong.</summary>
    [F(12)] public partial FtueFlowTemplate? flow { get; set; }
    /// <summary>The actions only run for events of this button or screen. If null, they only run for events that belong to none.</summary>
    [F(14)] public partial FtueTriggerableTemplate? triggerable { get; set; }
    /// <summary>Further events that set off the actions.</summary>
    [F(15)] public FtueTriggerGroup[] triggers;
    /// <summary>Whether the trigger also applies to players who have skipped the tutorial.</summary>
    [F(16)] public bool ignoreSkipFTUE;
}

[Record]
public partial class FtueTriggerablesConfig : TesselItem
{
    [F(1)] public partial FtueTriggerableTemplate? starRoadVenueUnlocked { get; set; }
    [F(2), Unread] public partial FtueTriggerableTemplate? showdownTotalLeaderboardDialog { get; set; }
}

[Record]
public partial class FtueUiElementTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3, Repeated)] public string[] abGroups;
    /// <summary>The tags of the UI elements to show or hide. Where two rows name the same element, the later one decides.</summary>
    [F(4)] public string[] uiElements;
    /// <summary>The condition under which the UI elements are shown.</summary>
    [F(5)] public RequirementTemplate? showRequirement;
}
