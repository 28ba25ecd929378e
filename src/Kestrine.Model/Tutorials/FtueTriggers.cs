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
    /// <summary>When several wait for the same event, the highest is asked first.</summary>
    [F(7)] public int priority;
    /// <summary>Whether the screen leaves out what it would have done.</summary>
    [F(9)] public bool cancelNormalFlow;
    /// <summary>Whether the next trigger that waits for the same event acts, too.</summary>
    [F(10)] public bool continueTriggeringOthers;
    /// <summary>Whether the player's progress is reported to analytics.</summary>
    [F(11)] public bool sendAnalyticsEvent;
    /// <summary>The tutorial to which the progress is assigned in analytics.</summary>
    [F(12)] public partial FtueFlowTemplate? flow { get; set; }
    /// <summary>The button or screen that the event has to name. If null, the event must name none either.</summary>
    [F(14)] public partial FtueTriggerableTemplate? triggerable { get; set; }
    /// <summary>Further events that set off the actions.</summary>
    [F(15)] public FtueTriggerGroup[] triggers;
    /// <summary>Whether it acts for players who have skipped the tutorial, too.</summary>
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
    /// <summary>Shown while this is met.</summary>
    [F(5)] public RequirementTemplate? showRequirement;
}
