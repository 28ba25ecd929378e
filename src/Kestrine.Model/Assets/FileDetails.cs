/*
 * Describes one file by its id, URL and CRC.
 */
namespace Kestrine.Model.Assets;

[Record]
public partial class FileDetails : TesselItem
{
    [F(2)] public string url;
    [F(4)] public long crc;
    [F(5, Always)] public string id;
}
