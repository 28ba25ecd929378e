/*
 * Clears the static PlatformBridge when ForgetGame runs for these tests.
 */
using Kestrine.Online.Bridge;

sealed partial class Leftovers
{
    partial void ForgetGame() => PlatformBridge.Clear();
}
