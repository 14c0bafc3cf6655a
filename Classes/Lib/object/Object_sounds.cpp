#include "Lib/object/Object.h"
#include "manager/Later.h"

namespace norv {

void Object::playSeObject(int id) { AudioManager::getInstance()->playSe(id); }
void Object::playVoiceObject(int id) { AudioManager::getInstance()->playVoice(id); }

} // namespace norv
