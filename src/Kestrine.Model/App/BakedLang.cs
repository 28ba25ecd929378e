namespace Kestrine.Model.App;

/// <summary>The baked texts in the game's configuration. The namespace Languages has another record with this name.</summary>
[Record]
public partial class BakedLang : TesselItem
{
    [F(1)] public string Environment;
    [F(2, Repeated)] public partial Translation[] Baked { get; set; }
}
