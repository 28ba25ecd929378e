global using Kestrine.Game.Play.Atmosphere;
global using Kestrine.Game.Play.Visuals.Meshes;
global using Kestrine.Game.Sound;
global using Kestrine.Game.UI.Looks;
global using Kestrine.Rules.Audio;
