/*
 * Removes a dying receiver from the dispatcher's lists, which hold plain pointers.
 */
#include "frame/buses/i_msg_receiver.h"

#include "frame/buses/msg_dispatcher.h"

IMsgReceiver::~IMsgReceiver() { MsgDispatcher::GetInstance().Forget(this); }
