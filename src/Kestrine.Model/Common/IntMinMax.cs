/*
 * Holds a range of whole numbers, without checking that min stays below max.
 */
namespace Kestrine.Model.Common;

[Record]
public partial class IntMinMax : TesselItem
{
    [F(1)] public int min;
    [F(2)] public int max;
}
