using System.Collections;
using Kestrine.Online.RemoteConfiguration;

namespace Kestrine.Game.Developer;

/// <summary>
/// Lets a tester choose their variants of A/B tests, before the server sends the configuration for them. Only bound with the developers'
/// tools.
/// </summary>
public interface IABTestPicker
{
    IEnumerator Pick(CMSManager manager);
}
