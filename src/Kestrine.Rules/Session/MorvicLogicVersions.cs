/*
 * Keeps the version numbers of rules and profiles, which are counted differently. MorvicGameSetup
 * reports the current and the minimum version of the rules to the runtime.
 */
namespace Kestrine.Rules.Session;

/// <summary>Versions of the rules. Up to 13.0.0 they were counted; since then a.b.c is a * 100 + b * 10 + c.</summary>
public static class MorvicLogicVersions
{
    /// <summary>
    /// 28.1.0 gives 28 * 100 + 1 * 10 + 0 = 2810. So b and c must stay below 10, as 28.0.10 would
    /// give 2810 as well. Numbers still grow across the change of scheme, from 18 to 1400.
    /// </summary>
    public const int
        VERSION_0_2_0 = 5,
        VERSION_1_0_0 = 6, VERSION_2_0_0 = 7, VERSION_3_0_0 = 8, VERSION_4_0_0 = 9, VERSION_5_0_0 = 10, VERSION_6_0_0 = 11,
        VERSION_7_0_0 = 12, VERSION_8_0_0 = 13, VERSION_9_0_0 = 14, VERSION_10_0_0 = 15, VERSION_11_0_0 = 16, VERSION_12_0_0 = 17,
        VERSION_13_0_0 = 18, VERSION_14_0_0 = 1400, VERSION_15_0_0 = 1500, VERSION_16_0_0 = 1600, VERSION_17_0_0 = 1700,
        VERSION_18_0_0 = 1800, VERSION_19_0_0 = 1900, VERSION_20_0_0 = 2000, VERSION_21_0_0 = 2100, VERSION_22_0_0 = 2200,
        VERSION_23_0_0 = 2300, VERSION_24_0_0 = 2400, VERSION_25_0_0 = 2500, VERSION_25_0_2 = 2502, VERSION_26_0_0 = 2600,
        VERSION_27_0_0 = 2700, VERSION_28_0_0 = 2800, VERSION_28_1_0 = 2810, VERSION_29_0_0 = 2900, VERSION_30_0_0 = 3000,
        VERSION_31_0_0 = 3100,
        VERSION_32_0_0 = 3200, VERSION_33_0_0 = 3300,
        CURRENT_VERSION = VERSION_33_0_0, MIN_REQUIRED_VERSION = VERSION_33_0_0;
}

/// <summary>Layouts of the player's profile: n for n.0.0.</summary>
public static class MorvicProfileVersions
{
    public const int BRAND_NEW_USER = 0, VERSION_LATEST = 33;
}
