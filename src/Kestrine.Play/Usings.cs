global using Kestrine.Game.Sound;
global using Kestrine.Game.Start;
global using Kestrine.Game.UI.Looks;
global using Kestrine.Rules.Audio;
