/*
 * Empties the static PlatformBridge when the shared cleanup calls its partial method.
 */
using Kestrine.Online.Bridge;

sealed partial class EngineCleanup
{
    partial void ForgetGame() => PlatformBridge.Clear();
}
