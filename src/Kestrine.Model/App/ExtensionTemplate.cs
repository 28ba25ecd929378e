/*
 * Pairs a string id with four typed value slots, without recording which one is filled.
 */
namespace Kestrine.Model.App;

[Record]
public partial class ExtensionTemplate : TesselItem
{
    [F(1, Always)] public string id;
    [F(2)] public string valueString;
    [F(3)] public long valueInt;
    [F(4)] public float valueFloat;
    [F(5)] public partial VantorAsset? valueVantorAsset { get; set; }
}
