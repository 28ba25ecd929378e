namespace Kestrine.Model.App;

/// <summary>The baked texts as the game's configuration lists them. The language database has another record with this name.</summary>
[Record]
public partial class BakedLang : TesselItem
{
    [F(1)] public string Environment;
    [F(2, Repeated)] public partial Translation[] Baked { get; set; }
}
