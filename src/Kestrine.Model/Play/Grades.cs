namespace Kestrine.Model.Play;

/// <summary>A grade, which a score in a song can reach.</summary>
[Record]
public partial class Grade : TesselItem
{
    [F(1, Always)] public uint id;
    /// <summary>The order of the grades. The worst has the smallest number.</summary>
    [F(6)] public int rank;
    /// <summary>The grade's position on the ring of the results screen, from 0 to 1.</summary>
    [F(10)] public float radialScoreDisplayFraction;
    [F(11)] public int starsForAchievingGrade;
    [F(13, Repeated)] public RequiredScoreFractionForDifficulty[] requiredScoreFractions;
    [F(15, Always)] public string idLabel;
    [F(16)] public partial VantorAsset? icon { get; set; }
    [F(20)] public partial VantorAsset? iconBorderOnly { get; set; }
    [F(21)] public partial FlyingCurrencyDefinition? flyingCurrenciesToHolder { get; set; }
    [F(22)] public string colorTop;
    [F(23)] public string colorBottom;
    [F(24)] public partial AudioEvent? rewardedAudioEvent { get; set; }
    [F(25)] public partial FlyingCurrencyDefinition? flyingCurrenciesToMainMenuHolder { get; set; }
    [F(26)] public partial Translation? nameLoc { get; set; }
    /// <summary>The index of the picture that stands for the grade in texts.</summary>
    [F(27)] public int tmproSpriteIndex;
    /// <summary>The kinds of charts in which players can reach the grade. Empty for all.</summary>
    [F(28, Repeated)] public BeatmapVariantType[] beatmapTypes;
}

[Record]
public partial class RequiredScoreFractionForDifficulty : TesselItem
{
    [F(1)] public partial SongDifficulty? Difficulty { get; set; }
    /// <summary>The part of the highest possible score that the grade requires, from 0 to 1.</summary>
    [F(2)] public float RequiredScoreFraction;
}
