import QtQuick
import Dravelin.Media

DeliveredPicture {
    height: width
    fallback: Placeholders.avatar
}
