/*
 * Declares the model's database type, which adds a version string.
 */
namespace Kestrine.Model.Player;

[Database]
public partial class KestrineModelDatabase : TesselDatabase
{
    [F(1)] public string version;
}
