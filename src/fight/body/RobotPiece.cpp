#include "fight/body/RobotPiece.h"

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

void RobotPiece::AddTo(engine::DrawList& list) {
    if (isLost) return;
    for (const Solid& solid : solids) list.Add(*solid.mesh, *solid.paint, transform().World(), tint, glow);
}
