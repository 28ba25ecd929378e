namespace Kestrine.Model.LiveOps;

[Database]
public partial class LiveOpsLoadingScreenConfig : TesselDatabase
{
    [Table(1)] public LiveOpsLoadingScreenTemplate[] loadingScreens;
    [F(1000)] public string version;
}

[Record]
public partial class LiveOpsLoadingScreenTemplate : TesselItem
{
    [F(1, Always)] public uint id;
    [F(2)] public string idLabel;
    [F(3)] public StreamableImage? mainImage;
    [F(4)] public int logoTintColor;
    [F(5)] public int textTintColor;
    [F(6)] public bool timeLimited;
    [F(7)] public partial DateTime startTime { get; set; }
    [F(8)] public partial DateTime endTime { get; set; }
}

[Database]
public partial class LoadingScreenConfig : TesselDatabase
{
    [F(1000)] public string version;
}
