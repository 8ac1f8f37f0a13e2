#include "GoalPictures.h"

#include "Atlas.h"
#include "MatchContext.h"

// All pictures show the left goal, with its mouth at their right edge.
void GoalPictures::build(int side, float extraWidth, Node* behind, Node* before) {
  outwards_ = -forward(side);
  auto addFrame = [&](Node* in, Vec2 at, Rect region) {
    Sprite* picture = in->add<Sprite>({.at = at, .anchor = engine::corner::bottomRight}, atlas(region));
    picture->scale({-outwards_ * .85_u, 1_u});
    return picture;
  };
  const Vec2 mouth{outwards_ * (208 + extraWidth) * 1_u, -48_u};
  net_ = addFrame(behind, mouth, {0, 0, 61, 101});
  rearBack_ = behind->add<Sprite>({.height = 13_u}, atlas({118, 0, 11, 13}));
  mouthBack_ = behind->add<Sprite>({.height = 13_u}, atlas({130, 0, 11, 13}));
  post_ = addFrame(before, mouth + Vec2{outwards_ * 1.5_u, -22_u}, {0, 170, 72, 121});
  rearFront_ = before->add<Sprite>({.height = 11.4_u}, atlas({81, 0, 17, 12}));
  mouthFront_ = before->add<Sprite>({.height = 10.2_u}, atlas({99, 0, 17, 12}));
}

// For a lower goal the same pictures are cut off at the bottom, and what is left stands on the ground.
void GoalPictures::show(float scale, bool special) {
  const float left = special ? 412 : 0;
  const float postHeight = scale * 121;
  const float netHeight = scale * 101 - (1 - scale) * 21;
  post_->region(largeStadium_ ? Rect{0, 0, 113, postHeight} : Rect{left, 170, 72, postHeight});
  net_->region(largeStadium_ ? Rect{0, 0, 103, netHeight} : Rect{left, 0, 61, netHeight});

  const float depth = ((scale - 1) * .25f + 1) * 48_u;
  rearBack_->pos(net_->pos() + Vec2{outwards_ * depth, 0});
  mouthBack_->pos(net_->pos() + Vec2{outwards_ * 2_u, 0});
  rearFront_->pos(rearBack_->pos() + Vec2{outwards_ * 10_u, -20_u});
  mouthFront_->pos(mouthBack_->pos() + Vec2{outwards_ * 12_u, -20_u});
}

void GoalPictures::useLargeStadiumStyle() {
  largeStadium_ = true;
  post_->picture("game/teamStadium/team-match-kale-back.png");
  net_->picture("game/teamStadium/team-match-kale-front.png");
  rearBack_->visible(false);
  rearFront_->visible(false);
}
