global using System.Numerics;
global using Kestrine.Game.Configuration;
global using Kestrine.Game.Events;
global using Kestrine.Rules.Features;
global using Kestrine.Rules.Play;
global using Kestrine.Rules.Songs;
