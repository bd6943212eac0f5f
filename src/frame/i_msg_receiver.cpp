/*
 * Has the dispatcher forget a receiver when the receiver is destroyed.
 */
#include "frame/i_msg_receiver.h"

#include "frame/msg_dispatcher.h"

IMsgReceiver::~IMsgReceiver() { MsgDispatcher::GetInstance().Forget(this); }
