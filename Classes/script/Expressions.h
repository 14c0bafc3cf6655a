#pragma once

namespace norv {

namespace data {
class ObjectData;
class ProjectData;
class ScenePartObjectData;
} // namespace data

// The expressions and scripts that authors write into commands, conditions and assignments. Each becomes a function
// when the project starts. Its key is made of the numbers that name its place:
//
//     Norv.scriptFunctions.objectDamaged['12,3'] = function(objectId){ return (50 + 1
//     ); }
//
// The game's start scripts contain the functions that look such a function up and call it. The line break is there
// because the author's text may end with a comment.
void compileProjectExpressions(const data::ProjectData* project);
void compileObjectExpressions(data::ObjectData* definition);
void compilePlacementExpressions(const data::ProjectData* project, int sceneId, data::ScenePartObjectData* placement);

} // namespace norv
