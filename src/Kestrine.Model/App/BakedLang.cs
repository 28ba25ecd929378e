namespace Kestrine.Model.App;

/// <summary>What the configuration says was baked; the language database keeps a record of its own under this name.</summary>
[Record]
public partial class BakedLang : TesselItem
{
    [F(1)] public string Environment;
    [F(2, Repeated)] public partial Translation[] Baked { get; set; }
}
