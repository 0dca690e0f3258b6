// The arrow at the end of a row that leads on.
import portal

SkinImage {
    width: 16
    height: 16
    name: "right"
}
