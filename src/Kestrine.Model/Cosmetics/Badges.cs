/*
 * Describes a badge: its number, icon, colours and layout. BadgeTemplate refers to a colour scheme
 * and a layout, which have ids of their own and so can be shared by several badges.
 */
namespace Kestrine.Model.Cosmetics;

[Record]
public partial class BadgeTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public int BadgeNumber;
    [F(4)] public partial VantorAsset? Icon { get; set; }
    [F(5)] public string TintColor;
    [F(6)] public partial BadgeColourScheme? ColourScheme { get; set; }
    [F(7)] public partial BadgeVisualLayout? VisualLayout { get; set; }
}

[Record]
public partial class BadgeColourScheme : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>
    /// Tints are whole numbers here, whereas BadgeTemplate.TintColor is a string, so the two cannot
    /// be exchanged without conversion.
    /// </summary>
    [F(3)] public int tint1;
    [F(4)] public int tint2;
}

[Record]
public partial class BadgeVisualLayout : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    /// <summary>
    /// The four inner sides are separate flags, so any combination of them can be shown.
    /// </summary>
    [F(3)] public bool innerTop;
    [F(4)] public bool innerBottom;
    [F(5)] public bool innerLeft;
    [F(6)] public bool innerRight;
    [F(7)] public bool outer;
}

[Record]
public partial class BackgroundColour : TesselItem
{
    [F(1)] public string BaseColour;
    [F(2)] public string DarkColour;
}
