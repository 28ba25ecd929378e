/*
 * Describes A/B tests and the variants that players get in them. RemoteConfig is the root that
 * RemoteConfigHandle opens, with the tests as its table; a test has variants, and a variant lists
 * its changes as diffs and key-value pairs. An ABTestUserAllocation links a player's test to the
 * chosen variant by id alone, so both ids have to be resolved against the tests.
 */
namespace Kestrine.Model.RemoteConfiguration;

public enum ABTestState { NA, ABTestDraft, ABTestRunning, ABTestArchived, ABTestLaunching, ABTestStopping }

public enum ABTestTarget { NA, ABTestNewUsers, ABTestAllUsers, ABTestSuspend }

[Record]
public partial class ABTest : TesselItem
{
    [F(1, Always)] public string id;
    [F(2, Always)] public string description;
    /// <summary>
    /// Starts as ABTestDraft (1), not as the zero value NA, so a new test isn't running until its
    /// state is changed.
    /// </summary>
    [F(3, Always)] public ABTestState state = ABTestState.ABTestDraft;
    [F(4)] public partial DateTime created { get; set; }
    [F(5)] public partial DateTime started { get; set; }
    [F(6)] public partial DateTime archived { get; set; }
    [F(7, Repeated)] public ABTestVariant[] variants;
    [F(8, Always)] public ABTestTarget targetType = ABTestTarget.ABTestNewUsers;
    [F(9)] public bool isolated;
    [F(10, Repeated)] public string[] countries;
    [F(11, Always)] public string minClientVersionInclusive;
    /// <summary>
    /// The upper bound is outside the range and the lower one inside: from 2.0 to 3.0, version 2.0
    /// takes part and 3.0 doesn't.
    /// </summary>
    [F(12, Always)] public string maxClientVersionExclusive;
}

[Record]
public partial class ABTestVariant : ProtoItem
{
    [F(1, Always)] public string id;
    [F(2, Always)] public string description;
    /// <summary>
    /// A share in percent. Four variants that keep the default of 25 add up to 100; with another
    /// number of variants, set it explicitly.
    /// </summary>
    [F(3, Always)] public uint percent = 25;
    [F(4, Repeated)] public ABTestDiff[] diffs;
    [F(5, Repeated)] public KeyValue[] values;
}

/// <summary>One change that a variant makes to the configuration.</summary>
[Record]
public partial class ABTestDiff : ProtoItem
{
    [F(1, Always)] public string fieldPath;
    [F(2, Always)] public string value;
    [F(3)] public string schemaScope;
}

[Record]
public partial class ABTestUserAllocation : ProtoItem
{
    [F(1, Always)] public string abTestId;
    [F(2, Always)] public string variantId;
}

/// <summary>The variants that were assigned to the player in A/B tests.</summary>
[Record]
public partial class AbTestUserAllocations : ProtoItem
{
    [F(1, Repeated)] public ABTestUserAllocation[] allocations;
}

[Database]
public partial class RemoteConfig : TesselDatabase
{
    [Table(1)] public ABTest[] abTests;
    [F(100)] public string version;
}
