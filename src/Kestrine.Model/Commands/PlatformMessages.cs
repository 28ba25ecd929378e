/*
 * Pairs of requests and responses for MusicKit and Google Play. The MusicKit answers return a
 * token with a time, while the Google Play messages fetch a persona and store a token.
 */
namespace Kestrine.Model.Commands;

[Record]
public partial class GetMusicKitDeveloperToken_Req : TesselItem
{
    [F(1)] public string bundleId;
}

[Record]
public partial class GetMusicKitDeveloperToken_Resp : TesselItem
{
    [F(1)] public string developerToken;
    /// <summary>
    /// A token that is kept has to be requested again once this time has passed.
    /// </summary>
    [F(2)] public partial DateTime expiry { get; set; }
}

[Record]
public partial class GetMusicKitAuthentication_Req : TesselItem;

[Record]
public partial class GetMusicKitAuthentication_Resp : TesselItem
{
    [F(1)] public string token;
    [F(2)] public partial DateTime date { get; set; }
}

[Record]
public partial class GetGooglePlayGroupingPersona_Req : TesselItem;

[Record]
public partial class GetGooglePlayGroupingPersona_Resp : TesselItem
{
    [F(1)] public string persona;
}

[Record]
public partial class SetGooglePlayGroupingToken_Req : TesselItem
{
    /// <summary>
    /// Sent alone, without the persona from GetGooglePlayGroupingPersona_Resp.
    /// </summary>
    [F(1)] public string token;
}

[Record]
public partial class SetGooglePlayGroupingToken_Resp : TesselItem;
