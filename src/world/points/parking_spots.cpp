#include "world/points/parking_spots.h"

#include <algorithm>

namespace {

// Bays side by side: two numbers are fixed, the third runs along x or z.
struct Row {
  int firstID;
  char along;
  float across, y, angle;
  std::vector<float> places;
};

const std::vector<std::vector<Row>>& Facilities() {
  static const std::vector<std::vector<Row>> facilities = {
      {{1020102, 'z', 21.69f, 0.66f, -90, {60.95f, 64.3f, 67.93f, 38.25f, 35.1f, 31.9f}}},
      {{2020102, 'x', 99.77f, -19.68f, 0, {31, 38.16f, 45.49f, 52.55f, 59.72f, 66.84f}}},
      {{3020102, 'x', 212.46f, 0.78f, 180, {70, 73.2f, 76.4f, 79.5f, 82.76f, 85.89f, 88.96f}}},
      {{4020102,
        'z',
        18.85f,
        -2.86f,
        -90,
        {58.98f, 62.13f, 65.3f, 68.88f, 72.05f, 75.31f, 37.15f, 33.98f, 30.07f, 26.9f, 24, 20.83f, 16.97f}}},
      {{5020102, 'x', 18.09f, 0, -180, {55.85f, 51.4f, 47, 42.67f, 38.3f}},
       {5020107, 'x', 5.2f, 0, 0, {38.3f, 42.67f, 47, 51.4f, 55.85f, 60.23f}},
       {5020113, 'x', 18.09f, 0, -180, {69.84f, 74.22f, 78.59f, 82.97f, 87.4f, 91.77f}},
       {5020119, 'x', 5.2f, 0, 0, {69.84f, 74.22f, 78.59f, 82.97f, 87.4f, 91.77f}}},
      {{101020102, 'x', 69.87f, 0.6f, 0, {132.8f, 136.1f, 139.4f, 142.7f, 146}},
       {101020107, 'x', 53.96f, 0.6f, 180, {129.5f, 132.8f, 136.1f, 139.4f, 142.7f, 146}}},
  };
  return facilities;
}

}  // namespace

std::vector<ParkingSpot> ParkingSpots(int itemID) {
  for (const std::vector<Row>& facility : Facilities()) {
    std::vector<ParkingSpot> spots;
    for (const Row& row : facility) {
      for (size_t i = 0; i < row.places.size(); ++i) {
        const float place = row.places[i];
        spots.push_back(
            {row.firstID + static_cast<int>(i),
             row.along == 'x' ? engine::Vec3(place, row.y, row.across) : engine::Vec3(row.across, row.y, place),
             row.angle});
        if (spots.back().itemID == itemID) return spots;
      }
    }
  }
  return {};
}
