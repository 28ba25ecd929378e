using System.Collections;
using Kestrine.Online.RemoteConfiguration;

namespace Kestrine.Game.Developer;

/// <summary>Lets a tester say which variants they are in, before the server sends the configuration for them. Players have none.</summary>
public interface IABTestPicker
{
    IEnumerator Pick(CMSManager manager);
}
