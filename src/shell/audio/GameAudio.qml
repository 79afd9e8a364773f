import QtQuick
import Dravelin.Shell

// The three players of the main scene, with the game's sounds. The clips are those of art/sound.
Item {
    FxPlayer {
        fxClips: ["click", "select", "open", "close", "success", "failure", "page", "notice", "coin", "card", "hand",
                  "tick", "vote", "turn"]
        fxGameClips: ["dawn", "dusk", "shot", "death", "vote", "turn", "success", "failure"]
    }

    MusicPlayer {
        tracks: [
            SoundTrack { name: "Home"; ids: [0]; clip: ["home"] },
            SoundTrack { name: "Role view"; ids: [1]; clip: ["reveal"] },
            SoundTrack { name: "Night"; ids: [2, 3, 4]; clip: ["night"] },
            SoundTrack { name: "Vote"; ids: [5]; clip: ["vote"] },
            SoundTrack { name: "Finale"; ids: [6]; clip: ["finale"]; looping: false }
        ]
    }

    Narator {}
}
