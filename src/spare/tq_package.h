/*
 * A plain record of one package: a text beside numbers that start at zero. Its string keeps it
 * from being trivially copyable, so TqSocket's templates for raw structures don't accept it.
 */
#pragma once

#include <cstdint>
#include <string>

struct TqPackage {
  struct WorldPackage {
    WorldPackage() = default;
    WorldPackage(int posx, int posy, int posz, int rosx, int rosy, int rosz, uint32_t equipID, uint32_t animationID,
                 uint32_t hp)
        : mEquipID(equipID),
          mAnimationID(animationID),
          mHP(hp),
          mPosx(posx),
          mPosy(posy),
          mPosz(posz),
          mRosx(rosx),
          mRosy(rosy),
          mRosz(rosz) {}

    std::string msg;
    uint32_t mEquipID = 0, mAnimationID = 0, mHP = 0;
    int32_t mPosx = 0, mPosy = 0, mPosz = 0, mRosx = 0, mRosy = 0, mRosz = 0;
  };
};
